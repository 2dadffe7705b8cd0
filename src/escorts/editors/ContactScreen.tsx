import { useState } from 'react';
import { useT } from '#/i18n';
import { AppTextInput } from '#/ui/kit/AppTextInput';
import { TextArea } from '#/ui/parts/TextArea';
import { RowCard } from '#/ui/settings';
import { showToast } from '#/ui/toast';
import { Label, Small, ToggleRow } from '../kit';
import type { EscortsListing } from '../listing/listing';
import { useEdits } from '../useEdits';
import { useListing } from '../useListing';
import { EditorScreen } from './EditorScreen';

interface Sharing {
  isShared: boolean;
  /** Kept while sharing is off: switching it on again shows it. */
  number: string;
}

/** Edits whether members may write, which number they see, and the terms of a booking. */
export function EscortsContactScreen() {
  const t = useT();
  const editor = useListing('contact');
  const { fields, edit, choose } = editor;
  const { edits, taken, ...sharing } = useEdits<Sharing>('contact.sharing');
  const withNumber = (listing: EscortsListing): EscortsListing => {
    const isShared = edits.isShared ?? listing.revealedContact !== null;
    return { ...listing, revealedContact: isShared ? (edits.number ?? listing.revealedContact ?? '') : null };
  };
  const { revealedContact: number } = withNumber(fields);
  const isNumberMissing = number?.trim() === '';
  /** A save was refused because the number was missing. */
  const [wasRefused, setRefused] = useState(false);

  async function save() {
    setRefused(isNumberMissing);
    if (isNumberMissing) return showToast(t('escortsListing.number_needed'));
    if (await editor.save(withNumber)) taken(edits);
  }

  return (
    <EditorScreen title="escortsListing.contact_title" editor={editor} onSave={() => void save()}>
      <RowCard>
        <ToggleRow
          title={t('escortsListing.messages')}
          sub={t('escortsListing.messages_sub')}
          value={fields.messagingEnabled}
          onChange={(messagingEnabled) => choose({ messagingEnabled })}
        />
        <ToggleRow
          title={t('escortsListing.share_number')}
          sub={t('escortsListing.share_number_sub')}
          value={number !== null}
          onChange={(isShared) => {
            setRefused(false);
            sharing.choose({ isShared });
          }}
        />
      </RowCard>
      {number !== null && (
        <>
          <Label>{t('escortsListing.your_number')}</Label>
          <AppTextInput
            aria-label={t('escortsListing.your_number')}
            value={number}
            onChangeText={(typed) => sharing.edit({ number: typed })}
            inputMode="tel"
            maxLength={40}
            // Just switched on: the number is what comes next.
            autoFocus={number === ''}
            error={wasRefused && isNumberMissing ? t('escortsListing.number_needed') : undefined}
          />
        </>
      )}
      <Label>{t('escortsListing.booking_terms')}</Label>
      <TextArea
        aria-label={t('escortsListing.booking_terms')}
        value={fields.contactTerms}
        onChangeText={(contactTerms) => edit({ contactTerms })}
        maxLength={1000}
      />
      <Small>{t('escortsListing.good_to_know')}</Small>
    </EditorScreen>
  );
}
