import { act, renderHook } from '@testing-library/react-native';
import { ApiError } from '#/api/http';
import { leaveSession } from '#/api/sessionLeft';
import { useSending } from './useSending';

const LOST = new ApiError(0, 'No answer.');

/** A change whose answers are lost until `isLineGood`; `log` has what was asked for. */
function open() {
  const log: string[] = [];
  const line = { isGood: false };
  const change = (name: string) => ({
    async send() {
      log.push(`send ${name}`);
      if (!line.isGood) throw LOST;
      return name;
    },
    async find() {
      log.push(`find ${name}`);
      if (!line.isGood) throw LOST;
      return name;
    },
  });
  return { log, line, change };
}

test('a page that is opened anew shows the failure, and looks for what was sent before it sends again', async () => {
  const { log, line, change } = open();
  const first = renderHook(() => useSending<string>('test'));
  await act(async () => void (await first.result.current.send('words', change('first'))));
  first.unmount();

  const second = renderHook(() => useSending<string>('test'));
  expect(second.result.current.failure).toEqual({ about: 'words', error: LOST });
  line.isGood = true;
  await act(async () => {
    expect(await second.result.current.send('words', change('second'))).toEqual({ end: 'done', answer: 'first' });
  });
  expect(log).toEqual(['send first', 'find first', 'find first']);
  expect(second.result.current.failure).toBeNull();
});

test('one at a time, and the next user of the phone learns nothing of it', async () => {
  const { line, change } = open();
  line.isGood = true;
  const { result } = renderHook(() => useSending<string>('test'));
  await act(async () => {
    const sent = result.current.send('words', change('a'));
    expect(await result.current.send('words', change('b'))).toBeUndefined();
    await leaveSession();
    expect(await sent).toBeUndefined();
  });
  expect(result.current).toMatchObject({ isBusy: false, failure: null });
});
