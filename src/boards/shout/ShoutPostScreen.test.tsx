jest.mock('@expo/vector-icons/Ionicons', () => 'Ionicons');
jest.mock('@react-navigation/native', () => ({
  NavigationRouteContext: jest.requireActual('react').createContext(undefined),
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
  useIsFocused: () => true,
  useNavigation: () => ({}),
  useRoute: () => ({ params: { postId: 's 1' } }),
}));
jest.mock('#/navigation', () => {
  const open = jest.fn();
  return {
    open,
    useMessagesTile: () => ({ open }),
    useSecureScreen: () => {},
    useStack: () => ({ goBack: () => {}, navigation: {} }),
  };
});
jest.mock('#/api/AuthProvider', () => ({ useAuth: () => ({ token: 'token' }) }));
jest.mock('./client');

import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { ApiError } from '#/api/http';
import { SecureModalHost } from '#/ui/modal';
import { type AnswerTarget, getAnswerTarget, getPost, type ShoutDetail } from './client';
import { ShoutPostScreen } from './ShoutPostScreen';

const { open } = jest.requireMock('#/navigation');
const POST: ShoutDetail = {
  id: 's 1',
  type: 'stay',
  headline: 'Sunny room in Leeds',
  note: '',
  expiresAt: null,
  isOwn: false,
  poster: { name: 'Noor' },
};

async function show(target: Partial<AnswerTarget>) {
  jest.mocked(getAnswerTarget).mockResolvedValue({ canAnswer: true, isOwn: false, ...target });
  render(
    <SecureModalHost>
      <ShoutPostScreen />
    </SecureModalHost>,
  );
  await act(async () => {});
}

async function answer(text: string) {
  fireEvent.press(screen.getByRole('button', { name: 'Answer Noor' }));
  await act(async () => {});
  fireEvent.changeText(screen.getByPlaceholderText('Is the room still going?'), text);
  await act(async () => {});
  fireEvent.press(screen.getByRole('button', { name: 'Send to Messages' }));
  await act(async () => {});
}

beforeEach(() => {
  jest.clearAllMocks();
  jest.mocked(getPost).mockResolvedValue(POST);
});

test('an answer goes to the messenger, with the post that it answers', async () => {
  await show({ peer: { id: 'u-noor', handle: 'noor' } });
  await answer(' Is it still free? ');
  expect(open).toHaveBeenCalledWith({
    peerId: 'u-noor',
    peerHandle: 'noor',
    postRef: 's 1',
    firstMessage: 'Is it still free?',
  });
  expect(screen.queryByText('Send to Messages')).toBeNull();
});

test('an answer to a poster who cannot be reached stays, and says so', async () => {
  await show({});
  await answer('Is it still free?');
  screen.getByText('Could not open Messages. Try again.');
  screen.getByDisplayValue('Is it still free?');
  expect(open).not.toHaveBeenCalled();
});

test.each([
  ['the back end', new ApiError(410, 'Gone', undefined, 'GONE', true), 'This shout has come down.'],
  ['a proxy', new ApiError(404, 'Request failed (404)'), 'Request failed (404)'],
  ['no server', new ApiError(0, 'Could not reach the server.'), 'Could not reach the server.'],
])('a post for which %s answers reads as it should', async (_, error, text) => {
  jest.mocked(getPost).mockRejectedValue(error);
  await show({});
  screen.getByText(text);
});

test('one tap on "Try again" brings the post and its answer button', async () => {
  const failure = new ApiError(0, 'Could not reach the server.');
  jest.mocked(getPost).mockRejectedValueOnce(failure);
  jest.mocked(getAnswerTarget).mockRejectedValueOnce(failure);
  await show({});
  fireEvent.press(screen.getByRole('button', { name: 'Try again' }));
  await act(async () => {});
  screen.getByRole('button', { name: 'Answer Noor' });
});
