import { NativeModules } from 'react-native';

const box = { left: 0.1, top: 0.2, right: 0.9, bottom: 0.6 };

/** The two interfaces on a phone that has these native modules. */
function phoneWith(modules: Record<string, object>) {
  delete NativeModules.IdCheck;
  delete NativeModules.MediaPicker;
  Object.assign(NativeModules, modules);
  let interfaces = {} as typeof import('./idCheck') & typeof import('./mediaPicker');
  jest.isolateModules(() => {
    jest.doMock('react-native', () => ({ NativeModules }));
    jest.doMock('./libraries', () => ({ standIns: {} }));
    interfaces = { ...require('./idCheck'), ...require('./mediaPicker') };
  });
  return interfaces;
}

test('the modules get the region by its size, and the crop by its edges', async () => {
  const analyseDocument = jest.fn(async () => ({ sharpness: 50, glare: 0, mrzLines: 2 }));
  const analyseFace = jest.fn(async () => ({ faces: ['face'] }));
  const compressPhotoCropped = jest.fn(async () => ({ uri: 'file:///page', width: 1600, height: 1100 }));
  const compressPhoto = jest.fn(async () => ({ uri: 'file:///small', bytes: 5, width: 4 }));
  const phone = phoneWith({
    IdCheck: { analyseDocument, analyseFace },
    MediaPicker: { compressPhotoCropped, compressPhoto },
  });

  expect(phone.idCheckAvailable).toBe(true);
  expect(await phone.analyseDocument('/snapshot', box)).toMatchObject({ sharpness: 50 });
  expect(analyseDocument).toHaveBeenCalledWith('/snapshot', 0.1, 0.2, 0.8, expect.closeTo(0.4));
  expect(await phone.analyseFace('/snapshot')).toEqual(['face']);
  expect(await phone.compressPhotoCropped('file:///photo', box)).toMatchObject({ width: 1600 });
  expect(compressPhotoCropped).toHaveBeenCalledWith('file:///photo', 0.1, 0.2, 0.9, 0.6, 1600, 716_800);
  expect(await phone.compressPhoto('file:///photo')).toEqual({ uri: 'file:///small', bytes: 5 });
});

test('a phone without them reads nothing, and says that it cannot crop', async () => {
  const phone = phoneWith({});
  expect(phone.idCheckAvailable).toBe(false);
  expect(await phone.analyseDocument('/snapshot', box)).toEqual({ sharpness: 0, glare: 0, mrzLines: 0 });
  expect(await phone.analyseFace('/snapshot')).toEqual([]);
  const missing = 'compressPhoto: native module missing';
  await expect(phone.compressPhotoCropped('file:///photo', box)).rejects.toThrow(missing);
  await expect(phone.compressPhoto('file:///photo')).rejects.toThrow(missing);
});
