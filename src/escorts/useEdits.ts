import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { clearDrafts, useDraft } from '#/ui/drafts';

const NONE = {};
const BEGINNING = 'escorts.edits.';

/** With the listing goes what was typed for it: the next one would show it as its own. */
export const forgetEdits = (): void => clearDrafts(BEGINNING);

/**
 * The fields that were changed on a page and are not saved yet; the page shows them in place of the stored ones. They end
 * with the page, and only the app lock spares what was typed (`edit`). What was chosen, or taken away (`choose`), would
 * read as if it had been saved.
 */
export function useEdits<Fields extends object>(page: string) {
  const typed = useDraft<Partial<Fields>>(BEGINNING + page, NONE);
  const [chosen, setChosen] = useState<Partial<Fields>>(NONE);
  const navigation = useNavigation();
  const { clear } = typed;
  // The lock takes the page away without this event.
  useEffect(() => navigation.addListener('beforeRemove', clear), [navigation, clear]);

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
