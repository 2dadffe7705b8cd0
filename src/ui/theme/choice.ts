import { inBackground } from '#/base/inBackground';
import { storage } from '#/platform/storage';
import { DEFAULT_BACKGROUND, isBackgroundValidForMode } from './backgrounds';
import { DEFAULT_MODE, type ThemeMode } from './themes';

const MODE_KEY = 'kestrava_mode';
const BACKGROUND_KEY = 'kestrava_background';
/** The single choice that older versions kept. */
const LEGACY_KEY = 'kestrava_theme';

export interface ThemeChoice {
  mode: ThemeMode;
  backgroundId: string;
}

export const defaultChoice: ThemeChoice = { mode: DEFAULT_MODE, backgroundId: DEFAULT_BACKGROUND };

const legacyChoices: Record<string, ThemeChoice | undefined> = {
  day: { mode: 'light', backgroundId: DEFAULT_BACKGROUND },
  aurora: { mode: 'dark', backgroundId: 'aurora' },
};

/** What the user chose; the defaults where nothing readable is stored. */
export async function loadChoice(): Promise<ThemeChoice> {
  const [mode, backgroundId, legacy] = await Promise.all(
    ([MODE_KEY, BACKGROUND_KEY, LEGACY_KEY] as const).map(storage.get),
  );
  if (legacy && !mode && !backgroundId) {
    const choice = legacyChoices[legacy] ?? defaultChoice;
    inBackground(migrate(choice));
    return choice;
  }
  const chosenMode = mode === 'light' || mode === 'dark' ? mode : DEFAULT_MODE;
  const isValid = backgroundId && isBackgroundValidForMode(backgroundId, chosenMode);
  return { mode: chosenMode, backgroundId: isValid ? backgroundId : DEFAULT_BACKGROUND };
}

async function migrate(choice: ThemeChoice) {
  await storage.set(MODE_KEY, choice.mode);
  await storage.set(BACKGROUND_KEY, choice.backgroundId);
  await storage.remove(LEGACY_KEY);
}

export function storeChanges(before: ThemeChoice, after: ThemeChoice) {
  if (after.mode !== before.mode) inBackground(storage.set(MODE_KEY, after.mode));
  if (after.backgroundId !== before.backgroundId) inBackground(storage.set(BACKGROUND_KEY, after.backgroundId));
}
