import { useState } from 'react';
import { Text, View } from 'react-native';
import escortsIcon from '#/assets/images/escorts-icon-512.png';
import { useT } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { showSecureAlert } from '#/ui/modal';
import { Chip } from '#/ui/parts/Chip';
import { EmptyState } from '#/ui/parts/EmptyState';
import { LongList } from '#/ui/parts/LongList';
import { NotLoaded } from '#/ui/parts/NotLoaded';
import { PullToRefresh } from '#/ui/parts/PullToRefresh';
import { SubAppPage } from '#/ui/parts/SubAppPage';
import { spacing, themedStyles, typography } from '#/ui/theme';
import { EscortsBottomNav } from '../EscortsBottomNav';
import { askToBlock, askToUnblock } from './askToBlock';
import type { BlockedEnquiry, EnquiryConversation } from './client';
import { BlockedRow, EnquiryRow } from './EnquiryRow';
import { EscortsReportSheet, type ReportTarget } from './EscortsReportSheet';
import { nameOf } from './labels';
import { useEnquiries } from './useEnquiries';

type Filter = 'active' | 'archived' | 'blocked';
type Item = EnquiryConversation | BlockedEnquiry;

/** The provider's inbox: what members have written about her listing. */
export function EscortsEnquiriesScreen() {
  const t = useT();
  const styles = useStyles();
  const { navigate } = useStack();
  const enquiries = useEnquiries();
  const { conversations, blocked, error, reload, setArchived } = enquiries;
  const [chosen, setFilter] = useState<Filter>('active');
  const [reported, setReported] = useState<ReportTarget | null>(null);
  useSecureScreen(true);

  const archived = (conversations ?? []).filter((conversation) => conversation.archived);
  const counts = { archived: archived.length, blocked: blocked.length };
  const filter = chosen !== 'active' && counts[chosen] > 0 ? chosen : 'active';
  // The chosen list has become empty. The choice is reset, so it does not come back with the next entry.
  if (conversations && filter !== chosen) setFilter(filter);

  const active = (conversations ?? []).filter((conversation) => !conversation.archived);
  const items: readonly Item[] = { active, archived, blocked }[filter];

  const openThread = (conversation: EnquiryConversation) =>
    navigate('EscortsThread', {
      conversationId: conversation.id,
      counterpartyName: nameOf(conversation),
      status: conversation.status,
    });

  function offerActions(conversation: EnquiryConversation) {
    const name = nameOf(conversation);
    const title = t('escortsReport.report_name', { name });
    showSecureAlert(name, undefined, [
      {
        text: title,
        onPress: () => setReported({ title, name, targetType: 'conversation', targetRef: conversation.id }),
      },
      {
        text: t('escortsBlock.block_name', { name }),
        style: 'destructive',
        onPress: () => askToBlock(name, t, () => enquiries.block(conversation)),
      },
      {
        text: t(conversation.archived ? 'escortsEnquiries.unarchive' : 'escortsEnquiries.archive'),
        onPress: () => void setArchived(conversation, !conversation.archived),
      },
      { text: t('common.cancel'), style: 'cancel' },
    ]);
  }

  const renderItem = (item: Item) =>
    filter === 'blocked' ? (
      <BlockedRow
        enquiry={item}
        onUnblock={(enquiry) => askToUnblock(nameOf(enquiry), t, () => enquiries.unblock(enquiry))}
      />
    ) : (
      <EnquiryRow
        conversation={item as EnquiryConversation}
        onOpen={openThread}
        onMore={offerActions}
        onArchive={(conversation) => void setArchived(conversation, !conversation.archived)}
      />
    );

  const head = (
    <View style={styles.head}>
      <Text role="heading" style={styles.title}>
        {t('escortsEnquiries.enquiries')}
      </Text>
      <Text style={styles.subtitle}>{t('escortsEnquiries.members_who_messaged_about_your')}</Text>
      {counts.archived + counts.blocked > 0 && (
        <View role="radiogroup" aria-label={t('escortsEnquiries.enquiries')} style={styles.filters}>
          {(['active', 'archived', 'blocked'] as const).map(
            (name) =>
              (name === 'active' || counts[name] > 0) && (
                <Chip
                  key={name}
                  role="radio"
                  label={t(`escortsEnquiries.filter_${name}`, { count: name === 'active' ? 0 : counts[name] })}
                  isChosen={name === filter}
                  onPress={() => setFilter(name)}
                />
              ),
          )}
        </View>
      )}
    </View>
  );

  return (
    <SubAppPage
      title={t('escortsNav.enquiries')}
      logo={escortsIcon}
      bar={<EscortsBottomNav active="EscortsEnquiries" onNews={() => void reload()} />}
    >
      <LongList
        items={items}
        renderItem={renderItem}
        initialNumToRender={10}
        refreshControl={<PullToRefresh reload={reload} />}
        ListHeaderComponent={head}
        ListEmptyComponent={
          conversations && !error ? (
            <EmptyState
              icon="chatbubbles-outline"
              title={t('escortsEnquiries.no_enquiries_yet')}
              text={t('escortsEnquiries.when_a_member_messages_you')}
            />
          ) : (
            <NotLoaded
              error={error}
              retryLabel={t('escortsEnquiries.tap_to_retry')}
              busy={enquiries.isLoading}
              onRetry={reload}
            />
          )
        }
        contentContainerStyle={styles.list}
      />
      {reported && <EscortsReportSheet target={reported} onClose={() => setReported(null)} />}
    </SubAppPage>
  );
}

const useStyles = themedStyles((theme) => ({
  list: { flexGrow: 1, paddingBottom: spacing.lg },
  head: { gap: spacing.xs, paddingHorizontal: spacing.lg, paddingVertical: spacing.md },
  title: { ...typography.h2, lineHeight: 30, color: theme.textPrimary },
  subtitle: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  filters: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm, marginTop: spacing.sm },
}));
