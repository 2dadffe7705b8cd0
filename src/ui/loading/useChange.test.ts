import { act, renderHook } from '@testing-library/react-native';
import { ApiError } from '#/api/http';
import { useChange } from './useChange';

const LOST = new ApiError(0, 'No answer.');

test('one change at a time, and one with an unknown end is looked up before it is sent again', async () => {
  const calls: string[] = [];
  const changeOf = (name: string) => ({
    async send() {
      calls.push(`send ${name}`);
      throw LOST;
    },
    async find(): Promise<false> {
      calls.push(`find ${name}`);
      return false;
    },
  });
  const { result } = renderHook(useChange);
  const make = (name: string) => act(() => result.current.make(changeOf(name), name));

  await act(async () => {
    const first = result.current.make(changeOf('a'), 'a');
    expect(await result.current.make(changeOf('a'), 'a')).toBeUndefined();
    expect(await first).toEqual({ end: 'unknown', error: LOST });
  });
  expect(result.current.isBusy).toBe(false);
  await make('a');
  await make('b');
  expect(calls).toEqual(['send a', 'find a', 'find a', 'send a', 'find a', 'send b', 'find b']);
});
