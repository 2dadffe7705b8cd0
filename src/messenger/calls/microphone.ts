import { ignoreFailure } from '#/base/inBackground';
import { callSession } from '#/platform/callSession';
import { captureMicrophone } from '#/platform/webrtc';
import type { AudioStream } from '#/platform/webrtc.types';

/** All legs share one capture of the microphone, which ends when the last leg releases it. */
let holders = 0;
let capture: Promise<AudioStream> | null = null;

async function begin() {
  const stream = await captureMicrophone();
  callSession.begin();
  return stream;
}

export async function acquireMicrophone(): Promise<AudioStream> {
  holders += 1;
  capture ??= begin();
  try {
    return await capture;
  } catch (error) {
    holders -= 1;
    if (holders === 0) capture = null;
    throw error;
  }
}

export function releaseMicrophone() {
  if (holders > 0) holders -= 1;
  if (holders > 0) return;
  const ending = capture;
  capture = null;
  ending?.then((stream) => {
    for (const track of stream.getTracks()) track.stop();
    stream.release?.();
    callSession.end();
  }, ignoreFailure);
}
