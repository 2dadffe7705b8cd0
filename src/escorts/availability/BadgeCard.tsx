import { Text, View } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import { useT } from '#/i18n';
import { accentTint } from '#/ui/frame';
import { radius, themedStyles, useTheme } from '#/ui/theme';
import { useClock } from '#/ui/useClock';
import type { LiveState } from '../client';
import { GhostButton, PrimaryButton } from '../kit';
import { type RingState, ringState } from '../listing/ring';

const SIZE = 96;
const STROKE = 8;

interface Props {
  state: LiveState;
  busy: 'on' | 'off' | null;
  onSwitchOn(): void;
  onSwitchOff(): void;
}

/** Whether the badge is on and how long it lasts, with the buttons that change it. */
export function BadgeCard({ state: { live, expiresAt }, busy, onSwitchOn, onSwitchOff }: Props) {
  const t = useT();
  const styles = useStyles();
  const now = useClock(expiresAt);
  const ring = ringState(live ? expiresAt : null, now);
  const ends = new Date(expiresAt ?? 0).toLocaleTimeString('en-GB', { hour: '2-digit', minute: '2-digit' });
  return (
    <>
      <View style={[styles.card, ring.on && styles.litCard]}>
        <Ring ring={ring} />
        <View style={styles.words}>
          <Text style={[styles.title, ring.on && styles.lit]}>
            {t(ring.on ? 'escortsListing.live_on' : 'escortsListing.live_off')}
          </Text>
          <Text style={[styles.sub, ring.on && styles.lit]}>
            {ring.on ? t('escortsListing.live_ends', { time: ends }) : t('escortsListing.live_off_sub')}
          </Text>
        </View>
      </View>
      <PrimaryButton
        label={t(ring.on ? 'escortsListing.extend' : 'escortsListing.switch_on')}
        busy={busy === 'on'}
        disabled={busy !== null}
        onPress={onSwitchOn}
      />
      {ring.on && (
        <GhostButton
          label={t('escortsListing.switch_off')}
          busy={busy === 'off'}
          disabled={busy !== null}
          onPress={onSwitchOff}
        />
      )}
    </>
  );
}

/** The share of the four hours that is left, clockwise from the top. */
function Ring({ ring: { on, fraction, label } }: { ring: RingState }) {
  const t = useT();
  const styles = useStyles();
  const { theme } = useTheme();
  const r = (SIZE - STROKE) / 2;
  const length = 2 * Math.PI * r;
  const circle = { cx: SIZE / 2, cy: SIZE / 2, r, fill: 'none', strokeWidth: STROKE };
  return (
    <View
      accessible
      role="img"
      aria-label={on ? t('escortsListing.ring_label', { left: label }) : t('escortsListing.live_off')}
      style={styles.ring}
    >
      <Svg width={SIZE} height={SIZE}>
        <Circle {...circle} stroke={theme.ringTrack} />
        {on && (
          <Circle
            {...circle}
            stroke={theme.success}
            strokeLinecap="round"
            strokeDasharray={[length]}
            strokeDashoffset={length * (1 - fraction)}
            transform={`rotate(-90 ${SIZE / 2} ${SIZE / 2})`}
          />
        )}
      </Svg>
      <View style={styles.middle}>
        <Text allowFontScaling={false} style={styles.figure}>
          {on ? label : t('escortsListing.off')}
        </Text>
        {on && (
          <Text allowFontScaling={false} style={styles.caption}>
            {t('escortsListing.left')}
          </Text>
        )}
      </View>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  card: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: 16,
    padding: 16,
    borderWidth: 1,
    borderColor: theme.border,
    borderRadius: radius.lg,
    backgroundColor: theme.surface,
  },
  litCard: { borderColor: theme.accent, backgroundColor: accentTint(theme.accent) },
  words: { flexGrow: 1, flexShrink: 1, flexBasis: 120, gap: 4 },
  title: { fontSize: 17, lineHeight: 24, fontWeight: '700', color: theme.textPrimary },
  sub: { fontSize: 14, lineHeight: 20, color: theme.textSecondary },
  lit: { color: theme.accent },
  ring: { width: SIZE, height: SIZE },
  middle: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    left: 0,
    alignItems: 'center',
    justifyContent: 'center',
  },
  figure: { fontSize: 17, fontWeight: '700', fontVariant: ['tabular-nums'], color: theme.textPrimary },
  caption: { fontSize: 11, letterSpacing: 1, color: theme.textSecondary },
}));
