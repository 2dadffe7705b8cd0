import Ionicons from '@expo/vector-icons/Ionicons';
import { useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { ActivityIndicator, Pressable, Text, View } from 'react-native';
import { messageOf } from '#/api/http';
import { useT } from '#/i18n';
import { order, useSecureScreen, useStack } from '#/navigation';
import { deleteFile } from '#/platform/files';
import { mediaPicker, type PickedVideo, pickVideo } from '#/platform/native/mediaPicker';
import { showSecureAlert } from '#/ui/modal';
import { SaidText } from '#/ui/reader';
import { radius, themedStyles, typography, useTheme } from '#/ui/theme';
import { showToast } from '#/ui/toast';
import type { ListingMedia } from '../client';
import { GhostButton, ListingScreen, Panel, Small } from '../kit';
import { DeleteButton, MediaPicture } from './MediaTile';
import {
  MEDIA_CAPS,
  mediaErrorMessage,
  precheckPhoto,
  precheckVideo,
  uploadPhoto,
  uploadVideo,
  videoRefusalMessage,
} from './media';
import { PhotoGrid } from './PhotoGrid';
import { SHOWN_PHOTOS, usePhotos } from './usePhotos';
import { useUpload } from './useUpload';

/** The listing's photos, in the order in which visitors see them, and its videos. */
export function EscortsMediaScreen() {
  const styles = useStyles();
  const t = useT();
  const { goBack } = useStack();
  const photos = usePhotos();
  const [isHeld, setHeld] = useState(false);
  const [deleting, setDeleting] = useState<string | null>(null);
  useSecureScreen(true);

  async function remove({ id }: ListingMedia) {
    setDeleting(id);
    const outcome = await photos.remove(id);
    if (outcome.end !== 'done') showToast(outcome.error.message);
    setDeleting((current) => (current === id ? null : current));
  }

  function askToRemove(item: ListingMedia) {
    const isVideo = item.kind === 'video';
    showSecureAlert(
      t(isVideo ? 'escortsListing.delete_video_title' : 'escortsListing.delete_photo_title'),
      t(isVideo ? 'escortsListing.delete_video_body' : 'escortsListing.delete_photo_body'),
      [
        { text: t('escortsListing.cancel'), style: 'cancel' },
        { text: t('escortsListing.delete'), style: 'destructive', onPress: () => void remove(item) },
      ],
    );
  }

  return (
    <ListingScreen
      title={t('escortsListing.photos_title')}
      onBack={goBack}
      loading={photos.isFirstLoad}
      error={photos.error}
      onRetry={photos.reload}
      scrollEnabled={!isHeld}
    >
      <PhotoGrid
        photos={photos.photos}
        deleting={deleting}
        onDelete={askToRemove}
        onHold={setHeld}
        onOrder={photos.showOrder}
        onDrop={photos.saveOrder}
      >
        {photos.photoCount < SHOWN_PHOTOS && <AddPhoto photos={photos} />}
      </PhotoGrid>
      {photos.photos.map(
        ({ id, state, reject_reason: reason }, index) =>
          state === 'rejected' &&
          reason && (
            <Text key={id} style={styles.refusal}>
              {t('escortsListing.state_refused')} ({index + 1}): {reason}
            </Text>
          ),
      )}
      <Small>{t('escortsListing.photos_note')}</Small>
      {photos.photos.length > 1 && <Small>{t('escortsListing.drag_note')}</Small>}
      <Videos photos={photos} deleting={deleting} onDelete={askToRemove} />
    </ListingScreen>
  );
}

type Photos = ReturnType<typeof usePhotos>;

function AddPhoto({ photos }: { photos: Photos }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { isBusy, upload, press } = useUpload('photo', photos.reload);

  async function add() {
    const picked = await mediaPicker.pickImage?.('library');
    if (!picked?.base64) return;
    const refusal = precheckPhoto(picked, photos.photoCount);
    if (refusal) return showToast(refusal);
    // Its last bytes tell one photo from another.
    const outcome = await upload(picked.base64.slice(-200), uploadPhoto(photos.token, picked, photos.media));
    if (outcome?.end === 'done') showToast(t('escortsMedia.added_in_review'));
    else if (outcome) showToast(mediaErrorMessage(outcome.error.code, outcome.error.message));
  }

  return (
    <Pressable
      role="button"
      aria-label={t('escortsListing.add_photo')}
      aria-busy={isBusy}
      disabled={isBusy}
      onPress={() => void press(add, (error) => showToast(messageOf(error)))}
      style={({ pressed }) => [styles.add, pressed && styles.pressed]}
    >
      {isBusy ? (
        <ActivityIndicator color={theme.accent} />
      ) : (
        <>
          <Ionicons name="add" size={26} color={theme.accent} />
          <Text style={styles.addLabel}>{t('escortsListing.add_photo')}</Text>
        </>
      )}
    </Pressable>
  );
}

interface VideosProps {
  photos: Photos;
  deleting: string | null;
  onDelete: (video: ListingMedia) => void;
}

function Videos({ photos, deleting, onDelete }: VideosProps) {
  const styles = useStyles();
  const t = useT();
  const { videos, videoEnabled, token, reload } = photos;
  const { isBusy, upload, press } = useUpload('video', reload);
  const [error, setError] = useState<string | null>(null);
  const { key: page } = useRoute();

  async function add() {
    const picked = await pickVideo();
    // The phone has made a copy of the video for the app, however long it is.
    if (picked) await addPicked(picked).finally(() => deleteFile(picked.uri));
  }

  async function addPicked(picked: PickedVideo) {
    const refusal = precheckVideo(picked, videos.length);
    setError(refusal);
    if (refusal) return;
    // The phone gives a video a new address each time that it is chosen.
    const outcome = await upload(`${picked.durationMs} ${picked.sizeBytes}`, uploadVideo(token, picked, videos));
    if (!outcome) return;
    if (outcome.end === 'done') return showToast(t('escortsMedia.added_in_review'));
    const message = videoRefusalMessage(outcome.error.code, outcome.error.message);
    setError(message);
    // An upload takes long, and she may have left the page.
    if (order.page()?.key !== page) showToast(message);
  }

  return (
    <Panel>
      <Text role="heading" style={styles.title}>
        {t('escortsListing.checked_video')}
      </Text>
      <Small>{t(videoEnabled ? 'escortsListing.video_note' : 'escortsMedia.video_off_note')}</Small>
      {error && <SaidText style={styles.refusal}>{error}</SaidText>}
      {videos.length > 0 && (
        <View style={styles.videos}>
          {videos.map((video, index) => (
            <View key={video.id} style={styles.video}>
              <MediaPicture item={video} />
              <DeleteButton
                of={`${t('escortsListing.checked_video')} ${index + 1}`}
                busy={deleting === video.id}
                onPress={() => onDelete(video)}
              />
            </View>
          ))}
        </View>
      )}
      {videoEnabled && videos.length < MEDIA_CAPS.videoCount && (
        <GhostButton
          label={t('escortsListing.add_video')}
          busy={isBusy}
          onPress={() => void press(add, (thrown) => setError(messageOf(thrown)))}
        />
      )}
    </Panel>
  );
}

const useStyles = themedStyles((theme) => ({
  refusal: { ...typography.body, lineHeight: 22, color: theme.dangerText },
  add: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    borderRadius: radius.md,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: theme.textMuted,
  },
  pressed: { opacity: 0.7 },
  addLabel: { ...typography.bodyBold, lineHeight: 22, color: theme.accent },
  title: { ...typography.button, lineHeight: 24, fontWeight: '700', color: theme.textPrimary },
  videos: { flexDirection: 'row', gap: 8 },
  video: { width: 102, height: 136 },
}));
