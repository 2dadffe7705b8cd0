import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { messageOf } from '#/api/http';
import { useDraft } from '#/ui/drafts';
import { useLoaded } from '#/ui/loading';
import { showToast } from '#/ui/toast';
import { EscortsError, getListing, getMe, saveListing } from './client';
import type { EscortsListing } from './listing/listing';

/** Null where the account has no listing. */
const loadListing = async (token: string): Promise<EscortsListing | null> =>
  (await getMe(token)).providerStatus === 'none' ? null : getListing(token);

type Changes = Partial<EscortsListing>;

/**
 * The listing as one editor shows and saves it. What has been changed there lies over what is stored, in memory, until
 * a save has taken it or the page is left; the lock is no leaving. A load, or the answer of a save, changes only the
 * rest. `page` names the editor.
 */
export function useListing(page: string) {
  const { token } = useAuth();
  const stored = useLoaded(loadListing);
  const changes = useDraft<Changes>(`escorts.${page}`, {});
  const [saving, setSaving] = useState(false);
  const { clear } = changes;
  useOnLeaving(clear);

  const save = async (more: Changes = {}): Promise<boolean> => {
    if (!stored.value) return false;
    const sent = { ...changes.value, ...more };
    setSaving(true);
    const saved = await saveListing(token, { ...stored.value, ...sent }).catch((error: unknown) => {
      showToast(
        error instanceof EscortsError && error.code === 'bad_district'
          ? 'That district is not on the list. Pick one from the list.'
          : messageOf(error),
      );
      return null;
    });
    setSaving(false);
    if (!saved) return false;
    stored.put(saved);
    changes.update((now) => withoutSent(now, sent));
    showToast('Saved.');
    return true;
  };

  return {
    token,
    listing: stored.value && { ...stored.value, ...changes.value },
    /** Changes some fields on this page; nothing is sent yet. */
    edit: changes.patch,
    /** What another call has changed. */
    put: stored.put,
    loading: stored.isFirstLoad,
    saving,
    error: stored.error,
    missing: stored.value === null,
    load: stored.reload,
    /** Sends the page's changes, and `more` that it does not keep itself. Resolves with whether they are stored. */
    save,
  };
}

/** What was changed again while the save was under way stays. */
function withoutSent(changes: Changes, sent: Changes): Changes {
  const isNewer = ([field, value]: [string, unknown]) => sent[field as keyof Changes] !== value;
  return Object.fromEntries(Object.entries(changes).filter(isNewer));
}

/** Calls `onLeave` when the person leaves the page, not when the lock or another gate takes it away. */
function useOnLeaving(onLeave: () => void) {
  const navigation = useNavigation();
  useEffect(() => navigation.addListener('beforeRemove', onLeave), [navigation, onLeave]);
}
