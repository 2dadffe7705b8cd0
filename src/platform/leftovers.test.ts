import { cacheEntries, removeWebsiteData } from './leftovers';

const mockBusy = {
  name: 'busy',
  delete() {
    throw new Error('in use');
  },
};
jest.mock('./phoneFiles', () => ({
  cacheFolder: () => ({ list: () => [mockBusy] }),
  documentFolder: () => 'documents',
  phoneFolder: () => mockBusy,
}));

test('what is in use does not make a sign-out fail', async () => {
  await expect(cacheEntries.remove('busy')).resolves.toBeUndefined();
  expect(removeWebsiteData).not.toThrow();
});
