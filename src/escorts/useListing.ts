import { useAuth } from '#/api/AuthProvider';
import { useChange, useLoaded } from '#/ui/loading';
import { showToast } from '#/ui/toast';
import { getListing, getMe, saveListing } from './client';
import { type EscortsListing, listingFromProfile, saveBody } from './listing/listing';
import { useEdits } from './useEdits';

/** Null where the account has no listing. */
export async function loadListing(token: string): Promise<EscortsListing | null> {
  const { providerStatus: status } = await getMe(token);
  return status === 'none' ? null : { ...(await getListing(token)), status };
}

const EMPTY = listingFromProfile(null);
const unchanged = (listing: EscortsListing) => listing;

/**
 * The listing as one editor shows and saves it. A load, or the answer of a save, changes only the fields that have not
 * been changed on the page. `page` names the editor.
 */
export function useListing(page: string) {
  const { token } = useAuth();
  const stored = useLoaded(loadListing);
  const { isBusy: saving, make } = useChange();
  const { edits, edit, choose, taken } = useEdits<EscortsListing>(page);

  /** `said` is what the page says once it is saved. */
  async function save(finish = unchanged, said = 'Saved.') {
    if (!stored.value) return false;
    const complete = (listing: EscortsListing) => finish({ ...listing, ...edits });
    const outcome = await make(saveListing(token, complete), JSON.stringify(saveBody(complete(stored.value))));
    if (!outcome) return false;
    if (outcome.end !== 'done') {
      const { code, message } = outcome.error;
      showToast(code === 'bad_district' ? 'That district is not on the list. Pick one from the list.' : message);
      return false;
    }
    stored.put(outcome.answer);
    taken(edits);
    showToast(said);
    return true;
  }

  return {
    token,
    listing: stored.value && { ...stored.value, ...edits },
    /** The values of the page's fields, also without a listing. */
    fields: { ...(stored.value ?? EMPTY), ...edits },
    /** Changes typed fields on this page; nothing is sent yet. */
    edit,
    /** The same for switches and choices, which show again what is stored when the page is opened anew. */
    choose,
    /** Replaces the stored listing after another call has changed it. */
    put: stored.put,
    loading: stored.isFirstLoad,
    isReloading: stored.isLoading,
    saving,
    error: stored.error,
    missing: stored.value === null,
    load: stored.reload,
    /** Saves the page's changes, after `finish` has completed the listing. Resolves with whether that worked. */
    save,
  };
}

export type ListingEditor = ReturnType<typeof useListing>;
