import { useAuth } from '#/api/AuthProvider';
import { type Translate, useT } from '#/i18n';
import { showSecureAlert } from '#/ui/modal';
import { ReportSheet } from '#/ui/parts/ReportSheet';
import { REPORT_REASONS } from '../report/reasons';
import { reportShout } from './client';

/** What the three dots of a shout offer. */
export const askToReport = (headline: string, t: Translate, onReport: () => void) =>
  showSecureAlert(headline, undefined, [
    { text: t('shoutReport.report'), onPress: onReport },
    { text: t('common.cancel'), style: 'cancel' },
  ]);

interface Props {
  postId: string;
  onSent(): void;
  onClose(): void;
  bottomInset?: number;
}

export function ShoutReportSheet({ postId, ...rest }: Props) {
  const { token } = useAuth();
  const t = useT();
  return (
    <ReportSheet
      reasons={REPORT_REASONS}
      {...rest}
      title={t('shoutReport.title')}
      subtitle={t('shoutReport.subtitle')}
      report={(reason, note) => reportShout(token, postId, reason, note)}
    />
  );
}
