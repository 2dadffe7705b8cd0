import { View } from 'react-native';
import { ErrorBanner } from '#/ui/kit/ErrorBanner';
import { Sliding } from './Sliding';

interface Props {
  message?: string | null;
  /** The space that its column keeps between things: a banner that is not there takes none of it. */
  gap?: number;
  /** Free space above and below it. */
  inset?: number;
}

/** What went wrong with a form. */
export const SlidingBanner = ({ message, gap, inset = 0 }: Props) => (
  <Sliding gap={gap}>
    {!!message && (
      <View style={{ paddingVertical: inset }}>
        <ErrorBanner message={message} />
      </View>
    )}
  </Sliding>
);
