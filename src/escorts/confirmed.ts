/**
 * Makes a change. When it fails, `wasMade` asks the back end whether it took effect all the same: its answer may have
 * been lost, or a second attempt refused because the first one had worked. Then the answer is null.
 */
export async function confirmed<Answer>(
  change: Promise<Answer>,
  wasMade: () => Promise<boolean>,
): Promise<Answer | null> {
  try {
    return await change;
  } catch (error) {
    if (await wasMade().catch(() => false)) return null;
    throw error;
  }
}
