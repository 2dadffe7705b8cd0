import { Vibration } from 'react-native';
import { playCallService } from '#/testing/nativeAudio';

let mockIsActive = true;
jest.mock('./appState', () => ({ isAppActive: () => mockIsActive }));

const phone = playCallService(new Map());
const { vibrate } = require('./feedback') as typeof import('./feedback');

test('with the screen off she still feels that her alarm has reached nobody', () => {
  const vibrateInFront = jest.spyOn(Vibration, 'vibrate').mockReturnValue(undefined);
  vibrate(20);
  mockIsActive = false;
  vibrate([0, 700, 300, 700]);
  expect(vibrateInFront.mock.calls).toEqual([[20]]);
  expect(phone.felt).toEqual([[0, 700, 300, 700]]);
});
