import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { useDraft } from '#/ui/drafts';

const NONE = {};

/**
 * What has been changed on a page and not been stored yet; it lies over what is stored. It stays in memory until a save
 * has taken it or the person leaves the page. The lock, which takes the page away, is no leaving.
 */
export function useEdits<Fields extends object>(page: string) {
  const draft = useDraft<Partial<Fields>>(`escorts.${page}`, NONE);
  const navigation = useNavigation();
  const { clear } = draft;
  useEffect(() => navigation.addListener('beforeRemove', clear), [navigation, clear]);
  return {
    edits: draft.value,
    edit: draft.patch,
    /** These are stored now. What was changed again while the save was under way stays. */
    taken: (sent: Partial<Fields>) => draft.update((now) => withoutSent(now, sent)),
  };
}

const withoutSent = <Fields extends object>(edits: Partial<Fields>, sent: Partial<Fields>) =>
  Object.fromEntries(
    Object.entries(edits).filter(([field, value]) => sent[field as keyof Fields] !== value),
  ) as Partial<Fields>;
