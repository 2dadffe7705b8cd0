import { View } from 'react-native';
import { useT } from '#/i18n';
import { ErrorBanner } from '#/ui/kit';
import { ActionButton } from './ActionButton';

interface Props {
  message: string | null;
  onRetry: () => void;
  busy?: boolean;
}

/** Says why something could not be loaded, and loads it again. */
export function LoadError({ message, onRetry, busy }: Props) {
  const t = useT();
  return (
    message && (
      <View style={{ gap: 12 }}>
        <ErrorBanner message={message} />
        <ActionButton label={t('panic.try_again')} icon="refresh" outlined busy={busy} onPress={onRetry} />
      </View>
    )
  );
}
