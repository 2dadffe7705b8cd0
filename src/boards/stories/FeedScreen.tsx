import { useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { useMaintenanceGate, useWelcomeCodes, WELCOME_CODES, WelcomeGate } from '#/gates';
import { useT } from '#/i18n';
import { useSecureScreen } from '#/navigation';
import { EmptyState } from '#/ui/parts/EmptyState';
import { PageList } from '#/ui/parts/PageList';
import { showToast } from '#/ui/toast';
import { OveloPage } from './OveloPage';
import { OveloReportSheet } from './OveloReportSheet';
import { PostCard } from './PostCard';
import { useFeed } from './useFeed';

/** The published stories. The first page of Ovelo. */
export function FeedScreen() {
  const { token } = useAuth();
  const t = useT();
  const welcome = useWelcomeCodes();
  const feed = useFeed();
  const [reported, setReported] = useState<string | null>(null);
  useSecureScreen(true);
  useMaintenanceGate('ovelo');

  if (welcome.hydrated && !welcome.isAccepted('ovelo')) {
    const { icon, logo } = WELCOME_CODES.ovelo;
    return <WelcomeGate moduleKey="ovelo" icon={icon} logo={logo} onAccept={() => welcome.accept('ovelo')} />;
  }

  return (
    <OveloPage tab="Ovelo" title={t('oveloNav.feed')}>
      <PageList
        pages={feed}
        canPull
        empty={<EmptyState icon="book-outline" title={t('feed.no_stories_yet_be_the')} />}
        renderItem={(story) => (
          <PostCard story={story} offered={feed.offered} onReact={feed.react} onReport={({ id }) => setReported(id)} />
        )}
      />
      {reported && (
        <OveloReportSheet
          key={reported}
          postId={reported}
          token={token}
          onSent={() => showToast(t('oveloReport.sent'))}
          onClose={() => setReported(null)}
        />
      )}
    </OveloPage>
  );
}
