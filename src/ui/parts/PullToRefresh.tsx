import { useState } from 'react';
import { RefreshControl, type RefreshControlProps } from 'react-native';
import { useTheme } from '#/ui/theme';

interface Props extends Omit<RefreshControlProps, 'refreshing' | 'onRefresh'> {
  reload(): Promise<unknown>;
}

/** For the `refreshControl` of a list, which hands the rest of the properties over. It turns until `reload` is done. */
export function PullToRefresh({ reload, ...rest }: Props) {
  const { theme } = useTheme();
  const [isPulled, setPulled] = useState(false);

  async function pull() {
    setPulled(true);
    await reload();
    setPulled(false);
  }

  return (
    <RefreshControl
      tintColor={theme.accent}
      colors={[theme.accent]}
      progressBackgroundColor={theme.surface}
      {...rest}
      refreshing={isPulled}
      onRefresh={pull}
    />
  );
}
