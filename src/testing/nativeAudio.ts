import { calls, type Native, nativeModules, play } from './nativeModules';

type Mode = { playsInSilentMode: boolean; shouldRouteThroughEarpiece?: boolean };
type Status = { didJustFinish?: boolean; error?: string };

/**
 * The phone's sound, as the library's native code has it: a player sounds until it is paused or released, also after
 * `remove`, which takes it off the list of those that the library steers; each change of the mode that does not ask for
 * the earpiece switches the loudspeaker on.
 */
export function playAudio() {
  const listed = new Set<Player>();
  const phone = {
    players: [] as Player[],
    /** Where a call is heard. */
    route: 'earpiece' as 'earpiece' | 'loudspeaker',
    playsInSilentMode: true,
    sounding: () => phone.players.filter(({ isPlaying }) => isPlaying).length,
    /** Players that the library still steers although they are gone, which fails on a phone. */
    steeredAfterRelease: () => [...listed].filter(({ isReleased }) => isReleased).length,
  };

  class Player {
    loop = false;
    isPlaying = false;
    isReleased = false;
    report: (status: Status) => void = () => {};
    constructor(readonly source: { uri: string }) {
      listed.add(this);
      phone.players.push(this);
    }
    replace() {}
    setPlaybackRate() {}
    addListener(_event: string, listener: (status: Status) => void) {
      this.report = listener;
    }
    play() {
      this.isPlaying = true;
    }
    pause() {
      if (this.isReleased) throw new Error('This player was released');
      this.isPlaying = false;
    }
    remove() {
      listed.delete(this);
    }
    release() {
      this.isReleased = true;
      this.isPlaying = false;
    }
  }

  class Recorder {
    currentTime = 1.234;
    uri = 'file:///cache/Audio/note.m4a';
    async prepareToRecordAsync(options: unknown) {
      calls.push(['Recorder.prepare', options]);
    }
    record() {}
    async stop() {}
    release() {}
  }

  play('ExpoAudio', {
    async setAudioModeAsync({ playsInSilentMode, shouldRouteThroughEarpiece }: Mode) {
      phone.playsInSilentMode = playsInSilentMode;
      phone.route = shouldRouteThroughEarpiece ? 'earpiece' : 'loudspeaker';
    },
  });
  Object.assign(nativeModules.ExpoAudio as Native, { AudioPlayer: Player, AudioRecorder: Recorder });
  return phone;
}

/**
 * This repository's own module for calls. Its service runs until it is stopped; a ring sounds until it is stopped. The
 * phone ends an app whose service shows its notification in a channel that does not exist.
 */
export function playCallService(channels: Map<string, object>) {
  const phone = {
    isRunning: false,
    ring: null as string | null,
    /** While people talk. Music plays only where this is null. */
    sound: null as 'quiet' | 'loud' | null,
    hasCrashed: false,
  };
  play('CallService', {
    start: async (_title: string, channel: string) => {
      phone.isRunning = true;
      phone.hasCrashed ||= !channels.has(channel);
    },
    setSound: async (isLoud: boolean) => {
      phone.sound = isLoud ? 'loud' : 'quiet';
    },
    stop: async () => {
      phone.isRunning = false;
      phone.sound = null;
    },
    startRing: async (sound: string) => {
      phone.ring = sound;
    },
    stopRing: async () => {
      phone.ring = null;
    },
  });
  return phone;
}
