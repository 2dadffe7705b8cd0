import Ionicons from '@expo/vector-icons/Ionicons';
import { useContext } from 'react';
import { ActivityIndicator, Image, Pressable, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { showSecureAlert } from '#/ui/modal';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import type { ReportPhoto } from '../client';
import { FormState } from './FormState';
import { FlagField } from './fields';
import { MAX_PHOTOS, type PhotoSource } from './photos';

interface Props {
  photos: ReportPhoto[];
  /** Chosen photos are on their way from the camera or the gallery. */
  isPicking: boolean;
  onPick: (source: PhotoSource) => void;
  onRemove: (uri: string) => void;
}

/** What the member can show: pictures of a camera, screenshots of a chat. */
export function PhotoField({ photos, isPicking, onPick, onRemove }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { isLocked } = useContext(FormState);

  const choosePhotoSource = () =>
    showSecureAlert(t('reportForm.add_a_photo'), undefined, [
      { text: 'Take photo', onPress: () => onPick('camera') },
      { text: 'Choose from gallery', onPress: () => onPick('library') },
      { text: 'Cancel', style: 'cancel' },
    ]);

  return (
    <FlagField name="photos" label={t('reportForm.upload_photos_screenshots')}>
      {photos.length > 0 && (
        <View style={styles.grid}>
          {photos.map(({ uri, fileName }) => (
            <View key={fileName}>
              <Image source={{ uri }} style={styles.photo} />
              <Pressable
                role="button"
                aria-label={t('account.picture_remove')}
                onPress={() => onRemove(uri)}
                style={styles.remove}
              >
                <View style={styles.cross}>
                  <Ionicons name="close" size={14} color={theme.white} />
                </View>
              </Pressable>
            </View>
          ))}
        </View>
      )}
      {photos.length < MAX_PHOTOS && (
        <Pressable
          role="button"
          disabled={isLocked || isPicking}
          aria-busy={isPicking}
          onPress={choosePhotoSource}
          style={({ pressed }) => [styles.upload, pressed && styles.pressed]}
        >
          {isPicking ? (
            <ActivityIndicator color={theme.accent} style={styles.wheel} />
          ) : (
            <Ionicons name="cloud-upload-outline" size={26} color={theme.accent} />
          )}
          <Text style={styles.uploadLabel}>{t('reportForm.tap_to_upload')}</Text>
          <Text style={styles.count}>{t('reportForm.photos_added', { count: photos.length, max: MAX_PHOTOS })}</Text>
        </Pressable>
      )}
    </FlagField>
  );
}

const useStyles = themedStyles((theme) => ({
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: 14, paddingTop: spacing.sm },
  photo: { width: 72, height: 72, borderRadius: radius.sm, backgroundColor: theme.surface },
  // The finger gets more room than the cross takes.
  remove: {
    position: 'absolute',
    top: -16,
    right: -16,
    width: 48,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
  },
  cross: {
    width: 24,
    height: 24,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    backgroundColor: theme.danger,
  },
  upload: {
    minHeight: 104,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    padding: spacing.md,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderColor: theme.textMuted,
    borderRadius: radius.md,
  },
  /** As high as the icon. */
  wheel: { height: 26 },
  pressed: { opacity: 0.7 },
  uploadLabel: { ...typography.bodyBold, color: theme.textPrimary },
  count: { ...typography.small, lineHeight: 19, textAlign: 'center', color: theme.textSecondary },
}));
