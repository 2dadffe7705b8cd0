import { useT } from '#/i18n';
import { ReportSheet } from '#/ui/parts/ReportSheet';
import { REPORT_REASONS } from '../report/reasons';
import { reportPost } from './client';

interface Props {
  postId: string;
  token: string | null;
  onSent(): void;
  onClose(): void;
}

export function OveloReportSheet({ postId, token, ...rest }: Props) {
  const t = useT();
  return (
    <ReportSheet
      reasons={REPORT_REASONS}
      {...rest}
      title={t('oveloReport.title')}
      subtitle={t('oveloReport.subtitle')}
      report={(reason, note) => reportPost(token, postId, reason, note)}
    />
  );
}
