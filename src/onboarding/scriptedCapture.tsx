import { type RouteProp, useRoute } from '@react-navigation/native';
import { useStack } from '#/app';
import { AppButton, ScreenContainer, ScreenHeader } from '#/ui/kit';

type Capture = { params?: { onCaptured?(file: object): void } };

/** Holds the place of a camera screen until that is built: it hands back a file that is always the same. */
export function scriptedCapture(title: string, file: object) {
  return function ScriptedCapture() {
    const { params } = useRoute<RouteProp<{ Capture: object }> & Capture>();
    const stack = useStack();
    return (
      <ScreenContainer>
        <ScreenHeader title={title} onBack={stack.goBack} />
        <AppButton
          label="Use this"
          onPress={() => {
            stack.goBack();
            params?.onCaptured?.(file);
          }}
        />
      </ScreenContainer>
    );
  };
}
