import { MintFailed, mintWithRetry } from './mint';

const setUp = () => {
  const pauses: number[] = [];
  const wait = async (ms: number) => void pauses.push(ms);
  return { pauses, wait };
};

test('the third try may succeed, after growing pauses', async () => {
  const { pauses, wait } = setUp();
  const mint = jest
    .fn()
    .mockRejectedValueOnce(new Error())
    .mockRejectedValueOnce(new Error())
    .mockResolvedValue('token');
  expect(await mintWithRetry(mint, undefined, wait)).toBe('token');
  expect(pauses).toEqual([1000, 3000]);
});

test('three failures are one, with the last reason', async () => {
  const { wait } = setUp();
  const last = new Error('503');
  const mint = jest.fn().mockRejectedValueOnce(new Error('first')).mockRejectedValue(last);
  const failure = await mintWithRetry(mint, undefined, wait).catch((error: unknown) => error);
  expect(failure).toBeInstanceOf(MintFailed);
  expect(failure).toMatchObject({ attempts: 3, last });
});

test('a sign-out ends the tries', async () => {
  const { wait } = setUp();
  const mint = jest.fn().mockRejectedValue(new Error());
  const isWanted = jest.fn().mockReturnValueOnce(true).mockReturnValue(false);
  await expect(mintWithRetry(mint, isWanted, wait)).rejects.toMatchObject({ attempts: 1 });
  expect(mint).toHaveBeenCalledTimes(1);
});
