import type { ReactNode } from 'react';
import { type TextKey, useT } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { RetryBox } from '#/ui/parts/RetryBox';
import { ListingScreen, PrimaryButton } from '../kit';
import type { ListingEditor } from '../useListing';

interface Props {
  title: TextKey;
  editor: ListingEditor;
  /** A second load that the page needs, beside the listing's. */
  also?: { isFirstLoad: boolean; value: unknown; error: string | null; reload(): Promise<void> };
  saveLabel?: TextKey;
  canSave?: boolean;
  onSave: () => void;
  /** Above the button: what a save would store, for pages where that may be out of sight. */
  summary?: ReactNode;
  hasOwnList?: boolean;
  children: ReactNode;
}

/** A page that edits a part of the listing. After a failed reload it keeps its content and offers to try again. */
export function EditorScreen({
  title,
  editor,
  also,
  saveLabel,
  canSave = true,
  onSave,
  summary,
  hasOwnList,
  children,
}: Props) {
  const t = useT();
  const { goBack } = useStack();
  const { listing, missing, loading, error, isReloading, saving, load } = editor;
  useSecureScreen(true);
  const isKnown = listing !== undefined && (!also || also.value !== undefined);

  function retry() {
    void load();
    void also?.reload();
  }

  return (
    <ListingScreen
      title={t(title)}
      onBack={goBack}
      loading={!isKnown && (loading || also?.isFirstLoad || isReloading)}
      error={isKnown ? null : (error ?? also?.error)}
      onRetry={retry}
      hasOwnList={hasOwnList}
      footer={
        <>
          {summary}
          <PrimaryButton
            label={t(saveLabel ?? 'escortsListing.save')}
            busy={saving}
            disabled={missing || !canSave}
            onPress={onSave}
          />
        </>
      }
    >
      <RetryBox message={error ?? also?.error} onRetry={retry} busy={isReloading} />
      {children}
    </ListingScreen>
  );
}
