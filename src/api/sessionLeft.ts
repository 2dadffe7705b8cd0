const forgetful = new Set<() => unknown>();

/**
 * Forgets what a module has in memory for a session, when it ends: also writes that are under way, which would come
 * after the phone was cleared. What is stored goes by its row in `platform/kept`.
 */
export function onSessionLeft(forget: () => unknown): () => void {
  forgetful.add(forget);
  return () => {
    forgetful.delete(forget);
  };
}

export const leaveSession = () => Promise.allSettled([...forgetful].map(async (forget) => forget()));
