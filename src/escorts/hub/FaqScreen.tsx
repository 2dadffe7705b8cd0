import { useT } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { FaqList } from '#/ui/parts/FaqList';
import { ListingScreen } from '../kit';

const ESCORTS_FAQ = [
  {
    question: 'Do I need to verify my ID again?',
    answer:
      'No. You are already verified as a professional in Kestrava, and that counts here too. You go straight to building your listing.',
  },
  {
    question: 'Who can see my listing?',
    answer:
      'Anybody who visits the public directory, once your listing is approved. Until then nobody can. Pause it, and it is hidden until you show it again.',
  },
  {
    question: 'Is my listing linked to the rest of Kestrava?',
    answer:
      'No. It lives in Escorts only, under the name you choose there. Nothing else you do in the app is ever linked to it.',
  },
  {
    question: 'How do members contact me?',
    answer:
      'They write to you through the site, and their messages arrive in Enquiries. If you share a phone number, they see it only after you have replied to them.',
  },
  {
    question: 'What is area or city for?',
    answer:
      'It tells people roughly where you work. Only that rough place is stored and shown. You are never asked for an exact one.',
  },
  {
    question: 'When do my photos go live?',
    answer: 'A person looks at every photo first. It shows once it is approved, and your listing is too.',
  },
];

export function EscortsFaqScreen() {
  const t = useT();
  const { goBack } = useStack();
  useSecureScreen(true);
  return (
    <ListingScreen title={t('escortsFaq.faqs')} onBack={goBack}>
      <FaqList questions={ESCORTS_FAQ} />
    </ListingScreen>
  );
}
