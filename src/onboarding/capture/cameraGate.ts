/** The longest single wait for the camera's calls to end. */
export const LEAVE_WAIT_MS = 2000;

export type CameraCall = 'takeSnapshot' | 'takePhoto' | 'startRecording' | 'stopRecording';

/** What must hold for the camera to be used. */
interface Conditions {
  focused: boolean;
  foreground: boolean;
  /** The camera's picture is there. */
  ready: boolean;
}

/**
 * The one way to the camera. It lets calls through only while the camera may be used, and counts them, so that a screen
 * takes no camera away that still works. A call that fails or is not let through answers nothing.
 */
export function createCameraGate(onError: (call: CameraCall, error: unknown) => void) {
  const conditions: Conditions = { focused: false, foreground: true, ready: false };
  let isLeaving = false;
  let isClosed = false;
  let inFlight = 0;
  let waiters: (() => void)[] = [];
  const reported = new Set<CameraCall>();

  const isOpen = () => !isClosed && !isLeaving && conditions.ready && conditions.focused && conditions.foreground;

  async function count<Result>(name: CameraCall, call: () => Result | Promise<Result>): Promise<Result | undefined> {
    inFlight += 1;
    try {
      return await call();
    } catch (error) {
      // What fails because the camera is being taken away is no fault.
      if (isOpen() && !reported.has(name)) {
        reported.add(name);
        onError(name, error);
      }
      return undefined;
    } finally {
      inFlight -= 1;
      if (inFlight === 0) {
        const released = waiters;
        waiters = [];
        for (const release of released) release();
      }
    }
  }

  function idle(ms = LEAVE_WAIT_MS): Promise<void> {
    if (inFlight === 0) return Promise.resolve();
    return new Promise((resolve) => {
      const release = () => {
        clearTimeout(limit);
        resolve();
      };
      const limit = setTimeout(() => {
        waiters = waiters.filter((waiter) => waiter !== release);
        resolve();
      }, ms);
      waiters.push(release);
    });
  }

  return {
    async run<Result>(name: CameraCall, call: () => Result | Promise<Result>) {
      return isOpen() ? count(name, call) : undefined;
    },
    /** For the last call of a screen that is being left. */
    async runWhilePresent<Result>(name: CameraCall, call: () => Result | Promise<Result>) {
      return !isClosed && conditions.ready ? count(name, call) : undefined;
    },
    set(condition: keyof Conditions, holds: boolean) {
      conditions[condition] = holds;
    },
    isOpen,
    inFlight: () => inFlight,
    /** A camera that is on the screen still works on something. */
    isBusy: () => conditions.ready && inFlight > 0,
    idle,
    /** Lets no further call begin, and waits for those that run. */
    leave(ms?: number) {
      isLeaving = true;
      return idle(ms);
    },
    reopen() {
      isLeaving = isClosed;
    },
    close() {
      isClosed = true;
      isLeaving = true;
    },
  };
}

export type CameraGate = ReturnType<typeof createCameraGate>;
