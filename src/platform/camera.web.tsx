import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { log } from '#/base/log';
import type {
  CameraAccess,
  CameraViewProps,
  CodeCameraProps,
  Facing,
  PhotoCamera,
  RecordingNotices,
  VideoCamera,
} from './camera.types';
import { phoneSide } from './phone.web';
import { isCameraScripted, scriptedCamera, scriptedStream } from './scriptedCamera.web';

const VIDEO_BIT_RATE = 1_500_000;
/** A phone held upright takes pictures of this shape; of a computer's wide ones, the middle is used. */
const ASPECT = 3 / 4;

/** The computer's own camera. A computer without one still lets people try the app, with made-up pictures. */
async function openCamera(facing: Facing): Promise<MediaStream> {
  if (isCameraScripted || !navigator.mediaDevices) return scriptedStream(facing);
  try {
    return await navigator.mediaDevices.getUserMedia({
      video:
        facing === 'back'
          ? { facingMode: 'environment', height: { ideal: 1944 } }
          : { facingMode: 'user', height: { ideal: 720 }, frameRate: { ideal: 30 } },
    });
  } catch (error) {
    if ((error as DOMException).name === 'NotFoundError') return scriptedStream(facing);
    throw error;
  }
}

function close(stream?: MediaStream) {
  for (const track of stream?.getTracks() ?? []) track.stop();
}

/** What the browser's user last said. */
let isOwnCameraAllowed = false;

export function useCameraAccess(facing: Facing): CameraAccess {
  const isKnown = () => (isCameraScripted ? scriptedCamera.isAllowed : isOwnCameraAllowed);
  const [isAllowed, setAllowed] = useState(isKnown);
  return {
    isAllowed,
    isFound: true,
    async request() {
      if (!isCameraScripted) {
        const stream = await openCamera(facing).catch(() => undefined);
        isOwnCameraAllowed = stream !== undefined;
        close(stream);
      }
      setAllowed(isKnown());
    },
  };
}

export function PhotoCameraView({ onReady, ...rest }: CameraViewProps<PhotoCamera>) {
  return (
    <Preview
      facing="back"
      onReady={(video) =>
        onReady({
          takeSnapshot: async (quality) => (await pictureOf(video, quality)).path,
          takePhoto: () => pictureOf(video, 95),
        })
      }
      {...rest}
    />
  );
}

export function VideoCameraView({ onReady, ...rest }: CameraViewProps<VideoCamera>) {
  return (
    <Preview
      facing="front"
      onReady={(video) =>
        onReady({
          takeSnapshot: async (quality) => (await pictureOf(video, quality)).path,
          startRecording: (notices) => record(video.srcObject as MediaStream, notices),
        })
      }
      {...rest}
    />
  );
}

const SCAN_MS = 200;

/** Not every browser reads codes; `window.phone.camera.showCode(text)` holds one in front of any. */
interface CodeReader {
  detect(source: HTMLVideoElement): Promise<{ rawValue: string }[]>;
}

const codeReader = (): CodeReader | null => {
  const { BarcodeDetector } = window as { BarcodeDetector?: new (options: { formats: string[] }) => CodeReader };
  return BarcodeDetector ? new BarcodeDetector({ formats: ['qr_code'] }) : null;
};

export function CodeCameraView({ isActive, onCodes, style }: CodeCameraProps) {
  const [video, setVideo] = useState<HTMLVideoElement | null>(null);
  const report = useEffectEvent(onCodes);

  useEffect(() => {
    if (!isActive) return;
    scriptedCamera.showCode = (text) => report([text]);
    const reader = video && codeReader();
    const look = async () =>
      report((await reader?.detect(video as HTMLVideoElement))?.map((code) => code.rawValue) ?? []);
    // A picture that cannot be read does not matter: the next one follows at once.
    const timer = reader && setInterval(() => void look().catch(() => {}), SCAN_MS);
    return () => {
      scriptedCamera.showCode = () => {};
      if (timer) clearInterval(timer);
    };
  }, [isActive, video]);

  return <Preview facing="back" isActive={isActive} onReady={setVideo} style={style} />;
}

interface PreviewProps extends Omit<CameraViewProps<never>, 'onReady'> {
  facing: Facing;
  onReady(video: HTMLVideoElement): void;
}

function Preview({ facing, isActive, onReady, style }: PreviewProps) {
  const video = useRef<HTMLVideoElement>(null);

  useEffect(() => {
    if (!isActive) return;
    let isCurrent = true;
    let stream: MediaStream | undefined;
    const show = async () => {
      stream = await openCamera(facing);
      if (!isCurrent || !video.current) close(stream);
      else video.current.srcObject = stream;
    };
    show().catch((error) => log.warn('camera', 'no picture', error));
    return () => {
      isCurrent = false;
      close(stream);
    };
  }, [facing, isActive]);

  return (
    <View style={[styles.window, style]}>
      <video
        ref={video}
        autoPlay
        muted
        playsInline
        onPlaying={({ currentTarget }) => onReady(currentTarget)}
        style={{ ...coverStyle, ...(facing === 'front' && { scale: '-1 1' }) }}
      />
    </View>
  );
}

/** Shows the upright middle of the picture, as large as fills the window. */
const coverStyle = {
  position: 'absolute',
  top: '50%',
  left: '50%',
  translate: '-50% -50%',
  width: `max(100cqw, ${100 * ASPECT}cqh)`,
  aspectRatio: ASPECT,
  objectFit: 'cover',
} as const;

const styles = StyleSheet.create({
  window: { overflow: 'hidden', containerType: 'size' } as object,
});

async function pictureOf(video: HTMLVideoElement, quality: number) {
  const height = Math.min(video.videoHeight, video.videoWidth / ASPECT);
  const width = height * ASPECT;
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  canvas
    .getContext('2d')
    ?.drawImage(
      video,
      (width - video.videoWidth) / 2,
      (height - video.videoHeight) / 2,
      video.videoWidth,
      video.videoHeight,
    );
  const picture = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/jpeg', quality / 100));
  if (!picture) throw new Error('camera gone');
  return { path: URL.createObjectURL(picture), width: canvas.width, height: canvas.height };
}

async function record(stream: MediaStream, { onFinished, onFailed }: RecordingNotices) {
  phoneSide.record('Camera', 'startRecording', []);
  if (scriptedCamera.recording === 'refused') throw new Error('The recording does not begin.');
  const isLost = scriptedCamera.recording === 'lost';
  const mimeType = ['video/mp4', 'video/webm'].find((type) => MediaRecorder.isTypeSupported(type));
  const recorder = new MediaRecorder(stream, { mimeType, videoBitsPerSecond: VIDEO_BIT_RATE });
  const parts: Blob[] = [];
  recorder.ondataavailable = ({ data }) => parts.push(data);
  recorder.onerror = onFailed;
  recorder.onstop = () => {
    if (!isLost) onFinished(URL.createObjectURL(new Blob(parts, { type: mimeType })));
  };
  recorder.start();
  const stop = () => {
    if (recorder.state !== 'inactive') recorder.stop();
  };
  scriptedCamera.endRecording = stop;
  return { stop: async () => stop() };
}
