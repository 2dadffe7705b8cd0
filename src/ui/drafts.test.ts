import { act, renderHook } from '@testing-library/react-native';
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
