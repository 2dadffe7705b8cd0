import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { useDraft } from '#/ui/drafts';

const NONE = {};

/**
 * The fields that were changed on a page and are not saved yet; the page shows them in place of the stored ones. They
 * stay in memory until they are saved or the user leaves the page. The app lock unmounts the page and keeps them; so
 * does leaving the page during a save, until that has worked.
 */
export function useEdits<Fields extends object>(page: string, isSaving: boolean) {
  const draft = useDraft<Partial<Fields>>(`escorts.${page}`, NONE);
  const navigation = useNavigation();
  const { clear } = draft;
  useEffect(
    () => (isSaving ? undefined : navigation.addListener('beforeRemove', clear)),
    [navigation, clear, isSaving],
  );
  return {
    edits: draft.value,
    edit: draft.patch,
    /** Forgets what has been saved. Fields that were changed again during the save stay. */
    taken: (sent: Partial<Fields>) => draft.update((now) => withoutSent(now, sent)),
  };
}

const withoutSent = <Fields extends object>(edits: Partial<Fields>, sent: Partial<Fields>) =>
  Object.fromEntries(
    Object.entries(edits).filter(([field, value]) => sent[field as keyof Fields] !== value),
  ) as Partial<Fields>;
