import { wait, within } from '#/base/wait';
import type { Snapshots } from '#/platform/camera.types';
import { deleteFile, fileUri } from '#/platform/files';
import type { CameraGate } from './cameraGate';

/** A reading that takes longer is given up. */
const READING_LIMIT_MS = 5000;

interface Reader<Reading> {
  gate: CameraGate;
  /** JPEG quality of the pictures that are read. */
  quality: number;
  /** Rest after each reading, and what is added to it after one that failed. */
  restMs: number;
  failedRestMs: number;
  /** What the phone sees in the picture at this path. */
  analyse(path: string): Promise<Reading>;
  onReading(reading: Reading): void;
}

/**
 * Reads the camera's picture over and over, one reading at a time. While the gate is shut it waits, and a reading that
 * fails is followed by the next. Results that arrive after `stop()` are ignored.
 */
export function createAnalysisLoop<Reading>(reader: Reader<Reading>) {
  const { gate, quality, restMs, failedRestMs, analyse, onReading } = reader;
  let round = 0;

  async function read(camera: Snapshots): Promise<Reading | undefined> {
    const path = await gate.run('takeSnapshot', () => camera.takeSnapshot(quality));
    if (path === undefined) return undefined;
    try {
      return await analyse(path);
    } finally {
      deleteFile(fileUri(path));
    }
  }

  return {
    async start(camera: Snapshots) {
      const mine = ++round;
      while (mine === round) {
        const reading = await within(READING_LIMIT_MS, read(camera)).catch(() => undefined);
        if (mine !== round) return;
        if (reading === undefined) await wait(failedRestMs);
        else if (gate.isOpen()) onReading(reading);
        await wait(restMs);
      }
    },
    stop() {
      round += 1;
    },
  };
}
