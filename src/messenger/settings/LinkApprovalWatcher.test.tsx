jest.mock('../chat/useChat', () => ({
  useChat: (read?: (chat: object) => unknown) => {
    const chat = { isAnchorDevice: true, linking: mockLinking };
    return read ? read(chat) : chat;
  },
}));

import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { SecureModalHost } from '#/ui/modal';
import type { PendingLink } from '../core/crypto/manager/linking';
import { LinkApprovalWatcher } from './LinkApprovalWatcher';

const mockLinking = {
  pendingLinks: jest.fn<Promise<PendingLink[]>, []>(),
  approveLink: jest.fn<Promise<boolean>, [string, string, string]>(),
  rejectLink: jest.fn(async () => {}),
  startBackfill: jest.fn(),
};
const request = (deviceId: string, code = '123456', key = 'key') => ({
  deviceId,
  platform: 'web',
  label: deviceId,
  key,
  code,
});
const list = (...requests: PendingLink[]) => mockLinking.pendingLinks.mockResolvedValue(requests);
const wait = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
const approve = () => fireEvent.press(screen.getByRole('button', { name: 'Approve' }));
const POLL = 5000;

async function open(...requests: PendingLink[]) {
  list(...requests);
  render(
    <SecureModalHost>
      <LinkApprovalWatcher />
    </SecureModalHost>,
  );
  await wait(0);
}

beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
  mockLinking.approveLink.mockResolvedValue(true);
});

test('a request that comes later does not take the place of the one that is asked about', async () => {
  await open(request('Own'));
  list(request('Stranger', '999999'), request('Own'));
  await wait(POLL);
  approve();
  expect(mockLinking.approveLink).toHaveBeenCalledWith('Own', '123456', 'key');
  await wait(0);
  expect(mockLinking.startBackfill).toHaveBeenCalledWith('Own');
});

test('a device that asks with another key is a new question, one whose code has changed is not', async () => {
  await open(request('Own'));
  await wait(1000);
  list(request('Own', '222222'));
  await wait(POLL);
  screen.getByText('222 222');
  list(request('Own', '333333', 'another key'));
  await wait(POLL);
  screen.getByText('333 333');
  approve();
  expect(mockLinking.approveLink).not.toHaveBeenCalled();
});

test('a label shows as one short line', async () => {
  await open({ ...request('a'), label: ` Update\n\u202eready ${'x'.repeat(60)}` });
  screen.getByText(/^Update ready x{27} wants to open/);
});

test('a second tap on the same place does not let the next device in', async () => {
  await open(request('Own'), request('Stranger'));
  approve();
  expect(mockLinking.approveLink).not.toHaveBeenCalled();
  await wait(1000);
  approve();
  await wait(0);
  screen.getByText(/^Stranger wants to open/);
  approve();
  expect(mockLinking.approveLink.mock.calls).toEqual([['Own', '123456', 'key']]);
});

test('a slow approval is not asked about again, one that failed is', async () => {
  await open(request('Own'));
  await wait(1000);
  let fail = (_: Error) => {};
  mockLinking.approveLink.mockReturnValueOnce(new Promise((_, reject) => (fail = reject)));
  approve();
  await wait(3 * POLL);
  expect(screen.queryByRole('button', { name: 'Approve' })).toBeNull();
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  fail(new Error('offline'));
  await wait(0);
  screen.getByText(/^Own wants to open/);
});
