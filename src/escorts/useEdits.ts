import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useState } from 'react';
import { clearDrafts, useDraft } from '#/ui/drafts';

const NONE = {};
const BEGINNING = 'escorts.edits.';

/** With the listing goes what was typed for it: the next one would show it as its own. */
export const forgetEdits = (): void => clearDrafts(BEGINNING);

/**
 * The fields that were changed on a page and are not saved yet; the page shows them in place of the stored ones.
 *
 * What was typed (`edit`) stays in memory until it is saved or the user goes back from the page: the app lock, or a
 * message that she reads, takes the page away and keeps it. So does going back during a save, until that has worked.
 *
 * What was only chosen (`choose`) ends with each visit. A switch that was never saved must not read as if it had been.
 */
export function useEdits<Fields extends object>(page: string, isSaving: boolean) {
  const typed = useDraft<Partial<Fields>>(BEGINNING + page, NONE);
  const [chosen, setChosen] = useState<Partial<Fields>>(NONE);
  const navigation = useNavigation();
  const { clear } = typed;
  useEffect(
    () =>
      navigation.addListener('beforeRemove', ({ data: { action } }) => {
        if (!isSaving && ['GO_BACK', 'POP'].includes(action.type)) clear();
      }),
    [navigation, clear, isSaving],
  );
  useFocusEffect(useCallback(() => setChosen(NONE), []));

  return {
    edits: { ...typed.value, ...chosen },
    edit: typed.patch,
    choose: (changes: Partial<Fields>) => setChosen((now) => ({ ...now, ...changes })),
    /** Forgets what has been saved. Fields that were changed again during the save stay. */
    taken(sent: Partial<Fields>) {
      typed.update((now) => withoutSent(now, sent));
      setChosen((now) => withoutSent(now, sent));
    },
  };
}

const withoutSent = <Fields extends object>(edits: Partial<Fields>, sent: Partial<Fields>) =>
  Object.fromEntries(
    Object.entries(edits).filter(([field, value]) => sent[field as keyof Fields] !== value),
  ) as Partial<Fields>;
