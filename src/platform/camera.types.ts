import type { ViewProps } from 'react-native';

/** A picture on the phone's disk, as it came from the sensor: it may lie on its side. */
export interface Photo {
  path: string;
  width: number;
  height: number;
}

export interface Snapshots {
  /** Writes what the preview shows right now into a JPEG file, and answers its path. */
  takeSnapshot(quality: number): Promise<string>;
}

export interface PhotoCamera extends Snapshots {
  takePhoto(): Promise<Photo>;
}

export interface Recording {
  /** Asks for the end; the file follows with `onFinished`. */
  stop(): Promise<void>;
}

/** How a recording ended. One of the two comes, once, whether or not anybody asked for the end. */
export interface RecordingNotices {
  onFinished(path: string): void;
  onFailed(): void;
}

export interface VideoCamera extends Snapshots {
  /** Records without sound. Answers when the recording runs, and fails when it cannot begin. */
  startRecording(notices: RecordingNotices): Promise<Recording>;
}

/** A camera's picture on the screen. It fills its view; what is too much is cut off evenly on both sides. */
export interface CameraViewProps<Camera> {
  isActive: boolean;
  /** The picture has appeared, for the first time or again. */
  onReady(camera: Camera): void;
  style?: ViewProps['style'];
}

export type Facing = 'front' | 'back';

export interface CameraAccess {
  isAllowed: boolean;
  /** Asks the user, or learns at once that the answer is known. */
  request(): Promise<unknown>;
  /** The phone has such a camera. */
  isFound: boolean;
}

/** A back camera that looks for QR codes. */
export interface CodeCameraProps {
  isActive: boolean;
  /** The texts of all codes in one picture; the same ones come again with the next. */
  onCodes(texts: string[]): void;
  style?: ViewProps['style'];
}
