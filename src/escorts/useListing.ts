import { useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { messageOf } from '#/api/http';
import { useLoaded } from '#/ui/loading';
import { showToast } from '#/ui/toast';
import { changeListing, EscortsError, getListing, getMe } from './client';
import { type EscortsListing, listingFromProfile } from './listing/listing';
import { useEdits } from './useEdits';

/** Null where the account has no listing. */
export async function loadListing(token: string): Promise<EscortsListing | null> {
  const { providerStatus: status } = await getMe(token);
  return status === 'none' ? null : { ...(await getListing(token)), status };
}

const EMPTY = listingFromProfile(null);
const same = (listing: EscortsListing) => listing;

/**
 * The listing as one editor shows and saves it. A load, or the answer of a save, changes only the fields that have not
 * been changed on the page. `page` names the editor.
 */
export function useListing(page: string) {
  const { token } = useAuth();
  const stored = useLoaded(loadListing);
  const [saving, setSaving] = useState(false);
  const { edits, edit, taken } = useEdits<EscortsListing>(page, saving);

  const save = async (finish: (listing: EscortsListing) => EscortsListing = same) => {
    if (!stored.value || saving) return false;
    setSaving(true);
    const saved = await changeListing(token, (current) => finish({ ...current, ...edits })).catch((error: unknown) => {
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
    taken(edits);
    showToast('Saved.');
    return true;
  };

  return {
    token,
    listing: stored.value && { ...stored.value, ...edits },
    /** The values of the page's fields, also without a listing. */
    fields: { ...(stored.value ?? EMPTY), ...edits },
    /** Changes some fields on this page; nothing is sent yet. */
    edit,
    /** Replaces the stored listing after another call has changed it. */
    put: stored.put,
    loading: stored.isFirstLoad,
    isReloading: stored.isLoading,
    saving,
    error: stored.error,
    missing: stored.value === null,
    load: stored.reload,
    lookUp: stored.lookUp,
    /** Saves the page's changes, after `finish` has completed the listing. Resolves with whether that worked. */
    save,
  };
}

export type ListingEditor = ReturnType<typeof useListing>;
