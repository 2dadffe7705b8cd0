import { Text } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useT } from '#/i18n';
import { floatingBarClearance } from '#/ui/frame';
import { ActionButton } from '#/ui/parts/ActionButton';
import { Sheet } from '#/ui/parts/Sheet';
import { themedStyles, typography } from '#/ui/theme';
import type { Photo } from './usePhoto';

interface Props {
  photo: Photo;
  isOpen: boolean;
  onClose: () => void;
}

export function PhotoSheet({ photo, isOpen, onClose }: Props) {
  const t = useT();
  const styles = useStyles();
  const { bottom } = useSafeAreaInsets();
  const closeAnd = (act: () => unknown) => () => {
    onClose();
    act();
  };
  return (
    <Sheet
      title={t('account.picture_title')}
      isOpen={isOpen}
      onClose={onClose}
      tabBarRoom={floatingBarClearance(bottom)}
    >
      <Text role="heading" style={styles.title}>
        {t('account.picture_title')}
      </Text>
      <Text style={styles.note}>{t('account.picture_note')}</Text>
      <ActionButton
        tone="neutral"
        icon="camera-outline"
        label={t('account.picture_take')}
        onPress={closeAnd(() => photo.replace('camera'))}
      />
      <ActionButton
        tone="neutral"
        icon="images-outline"
        label={t('account.picture_choose')}
        onPress={closeAnd(() => photo.replace('library'))}
      />
      {photo.canRemove && (
        <ActionButton
          tone="danger"
          outlined
          icon="trash-outline"
          label={t('account.picture_remove')}
          onPress={closeAnd(photo.remove)}
        />
      )}
      <ActionButton tone="neutral" plain label={t('account.picture_cancel')} onPress={onClose} />
    </Sheet>
  );
}

const useStyles = themedStyles((theme) => ({
  title: { ...typography.h3, color: theme.textPrimary },
  note: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
}));
