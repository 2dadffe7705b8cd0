import { act, render, screen } from '@testing-library/react-native';
import { ChatContext } from '../../chat/ChatProvider';
import type { ChatMessage } from '../../chat/records';
import { openWorld } from '../../chat/testing/people';
import { MEDIA_MAX_BYTES } from '../../core/media';
import { ThemeProvider } from '../../ui/ThemeProvider';
import { GroupMessageRow } from './GroupMessageRow';

let world: Awaited<ReturnType<typeof openWorld>>;
beforeAll(async () => {
  world = await openWorld();
});
afterEach(() => world.reset());
afterAll(() => world.close());

test.each([
  [MEDIA_MAX_BYTES, 1],
  [MEDIA_MAX_BYTES + 1, 0],
])('an unsent photo of %i bytes offers another try to a screen reader: %i', async (size, offers) => {
  const { engine } = await world.open('noor');
  const media = { file: 'photo', mime: 'image/jpeg', size };
  const message: ChatMessage = { id: 'm', out: true, text: '', ts: Date.now(), status: 'failed', media };
  const nothing = () => {};
  render(
    <ThemeProvider>
      <ChatContext value={engine}>
        <GroupMessageRow
          message={message}
          group="g"
          others={['u-theo']}
          onPhoto={nothing}
          onOpenOnce={nothing}
          onDelivery={nothing}
        />
      </ChatContext>
    </ThemeProvider>,
  );
  // The photo's file is looked for, and the colours.
  await act(() => new Promise((resolve) => setTimeout(resolve, 50)));
  expect(screen.queryAllByAccessibilityHint('Try again')).toHaveLength(offers);
});
