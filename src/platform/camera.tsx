import { type Ref, useRef } from 'react';
import {
  Camera,
  type CameraOutput,
  type CameraRef,
  CommonResolutions,
  useCameraDevice,
  useCameraPermission,
  usePhotoOutput,
  useVideoOutput,
} from 'react-native-vision-camera';
import { useBarcodeScannerOutput } from 'react-native-vision-camera-barcode-scanner';
import type { CameraAccess, CameraViewProps, CodeCameraProps, Facing, PhotoCamera, VideoCamera } from './camera.types';
import { errorReporting } from './errorReporting';

const VIDEO_BIT_RATE = 1_500_000;

export function useCameraAccess(facing: Facing): CameraAccess {
  const { hasPermission, requestPermission } = useCameraPermission();
  const device = useCameraDevice(facing);
  return { isAllowed: hasPermission, request: requestPermission, isFound: device !== undefined };
}

/** The back camera, for photos. */
export function PhotoCameraView({ onReady, ...rest }: CameraViewProps<PhotoCamera>) {
  const preview = useRef<CameraRef>(null);
  const output = usePhotoOutput({ targetResolution: CommonResolutions.QHD_4_3, containerFormat: 'jpeg' });

  const camera: PhotoCamera = {
    takeSnapshot: (quality) => snapshotOf(preview.current, quality),
    async takePhoto() {
      const { filePath } = await output.capturePhotoToFile({ flashMode: 'off' }, {});
      return { path: filePath, ...(output.currentResolution ?? CommonResolutions.QHD_4_3) };
    },
  };
  return <Preview ref={preview} facing="back" output={output} onReady={() => onReady(camera)} {...rest} />;
}

/** The front camera, for silent videos. */
export function VideoCameraView({ onReady, ...rest }: CameraViewProps<VideoCamera>) {
  const preview = useRef<CameraRef>(null);
  const output = useVideoOutput({
    targetResolution: CommonResolutions.HD_16_9,
    targetBitRate: VIDEO_BIT_RATE,
    enableAudio: false,
  });

  const camera: VideoCamera = {
    takeSnapshot: (quality) => snapshotOf(preview.current, quality),
    async startRecording({ onFinished, onFailed }) {
      const recorder = await output.createRecorder({});
      await recorder.startRecording(onFinished, onFailed);
      return { stop: () => recorder.stopRecording() };
    },
  };
  return <Preview ref={preview} facing="front" output={output} fps={30} onReady={() => onReady(camera)} {...rest} />;
}

// Kept the same object: a new list would build a new scanner.
const QR_CODES: 'qr-code'[] = ['qr-code'];

export function CodeCameraView({ onCodes, ...rest }: CodeCameraProps) {
  const output = useBarcodeScannerOutput({
    barcodeFormats: QR_CODES,
    onBarcodeScanned: (codes) => onCodes(codes.map(({ rawValue }) => rawValue ?? '')),
    onError: (error) => errorReporting.exception(error, { tags: { area: 'camera', call: 'scan' } }),
  });
  return <Preview facing="back" output={output} onReady={() => {}} {...rest} />;
}

interface PreviewProps extends Omit<CameraViewProps<never>, 'onReady'> {
  ref?: Ref<CameraRef>;
  facing: Facing;
  output: CameraOutput;
  fps?: number;
  onReady(): void;
}

function Preview({ facing, output, fps, onReady, ...rest }: PreviewProps) {
  const device = useCameraDevice(facing);
  if (!device) return null;
  return (
    <Camera
      device={device}
      outputs={[output]}
      constraints={[{ resolutionBias: output }, ...(fps ? [{ fps }] : [])]}
      // This kind of preview gives a snapshot several times a second without stopping the screen.
      implementationMode="compatible"
      // The app is locked to portrait, and so are its pictures, however the phone is held.
      orientationSource="interface"
      onPreviewStarted={onReady}
      onError={(error) => errorReporting.exception(error, { tags: { area: 'camera', call: 'session' } })}
      {...rest}
    />
  );
}

async function snapshotOf(preview: CameraRef | null, quality: number): Promise<string> {
  if (!preview) throw new Error('camera gone');
  const image = await preview.takeSnapshot();
  try {
    return await image.saveToTemporaryFileAsync('jpg', quality);
  } finally {
    image.dispose();
  }
}
