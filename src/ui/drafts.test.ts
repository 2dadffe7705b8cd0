import { act, renderHook, waitFor } from '@testing-library/react-native';
import { leaveSession } from '#/api/sessionLeft';
import { useDraft } from './drafts';

test('a draft outlives its page, takes changes that follow one another at once, and ends with the session', async () => {
  const open = () => renderHook(() => useDraft('flag', { name: '', note: '' }));
  const first = open();
  act(() => {
    first.result.current.patch({ name: 'Sam' });
    first.result.current.patch({ note: 'Never pays.' });
  });
  first.unmount();

  const { result } = open();
  expect(result.current).toMatchObject({ hasDraft: true, value: { name: 'Sam', note: 'Never pays.' } });
  await act(async () => void (await leaveSession()));
  expect(result.current).toMatchObject({ hasDraft: false, value: { name: '', note: '' } });
});

test('an answer to what was sent leaves alone what has been typed since', () => {
  const { result } = renderHook(() => useDraft('story', ''));
  act(() => result.current.set('First story'));
  const { clearSent } = result.current;
  act(() => result.current.set('Second story'));
  act(() => clearSent('First story'));
  expect(result.current.value).toBe('Second story');
  act(() => clearSent('Second story'));
  expect(result.current.hasDraft).toBe(false);
});

describe('when the phone ends the app', () => {
  const react = jest.requireActual('react');
  const disk = new Map<string, string>();
  let isStoreOpen = true;

  /** The app as it starts with what is on the disk, in front. */
  function start(isActive = true) {
    let follow = () => {};
    let drafts = {} as typeof import('./drafts');
    jest.isolateModules(() => {
      jest.doMock('react', () => react);
      jest.doMock('#/platform/appState', () => ({
        isAppActive: () => isActive,
        onAppActive: (listener: typeof follow) => void (follow = listener),
      }));
      jest.doMock('#/platform/storage', () => ({
        storage: {
          get: async (key: string) => {
            if (!isStoreOpen) throw new Error('Keystore operation failed');
            return disk.get(key) ?? null;
          },
          set: async (key: string, value: string) => void disk.set(key, value),
          remove: async (key: string) => void disk.delete(key),
        },
      }));
      drafts = require('./drafts');
    });
    const { result } = renderHook(() => drafts.useDraft('ovelo.story', ''));
    return {
      text: () => result.current.value,
      type: (text: string) => act(async () => result.current.set(text)),
      /** As `useSending` notes it. */
      send: (outcome?: object) => act(async () => drafts.setDraft('ovelo.story.sending', { about: '', outcome })),
      clear: () => act(async () => result.current.clear()),
      leave: () =>
        act(async () => {
          isActive = false;
          follow();
        }),
      enter: () =>
        act(async () => {
          isActive = true;
          follow();
        }),
    };
  }

  test('a long text is there at the next start, and does not come back once it was sent', async () => {
    const first = start();
    await first.type('Ten minutes of writing');
    await first.leave();
    const second = start();
    await waitFor(() => expect(second.text()).toBe('Ten minutes of writing'));
    await second.clear();
    const third = start();
    await act(async () => {});
    expect(third.text()).toBe('');
  });

  test('what was being sent may have arrived, and comes back only if that has failed', async () => {
    const { type, send, leave } = start();
    await type('My story');
    await send();
    await leave();
    expect(disk.size).toBe(0);
    await send({ end: 'refused' });
    expect(disk.size).toBe(1);
  });

  test('a push that comes while the store cannot be opened loses nothing', async () => {
    disk.clear();
    const first = start();
    await first.type('Ten minutes of writing');
    await first.leave();
    isStoreOpen = false;
    const second = start(false);
    await act(async () => {});
    isStoreOpen = true;
    await second.enter();
    expect(second.text()).toBe('Ten minutes of writing');
  });
});
