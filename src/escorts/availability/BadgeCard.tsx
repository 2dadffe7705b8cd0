import { useEffect, useEffectEvent } from 'react';
import { Text, View } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import { useT } from '#/i18n';
import { accentTint } from '#/ui/frame';
import { radius, themedStyles, typography, useTheme } from '#/ui/theme';
import { useClock } from '#/ui/useClock';
import type { LiveState } from '../client';
import { GhostButton, PrimaryButton } from '../kit';
import { type RingState, ringState } from './ring';

const SIZE = 96;
const STROKE = 8;

interface Props {
  state: LiveState;
  /** What the page is doing: its other buttons wait. */
  busy: 'on' | 'off' | 'hours' | null;
  onSwitchOn(): void;
  onSwitchOff(): void;
  /** By the phone's clock the badge has ended. */
  onRunOut(): void;
}

/**
 * Whether the badge is on and how long it lasts, with the buttons that change it. The back end alone says whether it is
 * on: the phone's clock, which may be wrong, only draws the ring.
 */
export function BadgeCard({ state: { live, expiresAt }, busy, onSwitchOn, onSwitchOff, onRunOut }: Props) {
  const t = useT();
  const styles = useStyles();
  const now = useClock(expiresAt);
  const ring = ringState(live ? expiresAt : null, now);
  const askAgain = useEffectEvent(onRunOut);
  useEffect(() => {
    if (live && !ring.on) askAgain();
  }, [live, ring.on, now]);
  const end = new Date(expiresAt ?? Number.NaN);
  const time = end.toLocaleTimeString('en-GB', { hour: '2-digit', minute: '2-digit' });
  const state = t(live ? 'escortsListing.live_on' : 'escortsListing.live_off');
  return (
    <>
      <View style={[styles.card, live && styles.litCard]}>
        <Ring ring={ring} state={state} isLive={live} />
        <View style={styles.words}>
          <Text style={[styles.title, live && styles.lit]}>{state}</Text>
          {(!live || !Number.isNaN(end.getTime())) && (
            <Text style={[styles.sub, live && styles.lit]}>
              {live ? t('escortsListing.live_ends', { time }) : t('escortsListing.live_off_sub')}
            </Text>
          )}
        </View>
      </View>
      <PrimaryButton
        label={t(live ? 'escortsListing.extend' : 'escortsListing.switch_on')}
        busy={busy === 'on'}
        disabled={busy !== null}
        onPress={onSwitchOn}
      />
      {live && (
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

interface RingProps {
  ring: RingState;
  /** In words. */
  state: string;
  isLive: boolean;
}

/** The share of the four hours that is left, clockwise from the top. */
function Ring({ ring: { on, fraction, label }, state, isLive }: RingProps) {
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
      aria-label={on ? t('escortsListing.ring_label', { left: label }) : state}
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
          {on ? label : t(isLive ? 'caveoCheck.on' : 'escortsListing.off')}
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
    borderRadius: radius.md,
    backgroundColor: theme.surface,
  },
  litCard: { borderColor: theme.accent, backgroundColor: accentTint(theme.accent) },
  words: { flexGrow: 1, flexShrink: 1, flexBasis: 120, gap: 4 },
  title: { ...typography.button, lineHeight: 24, color: theme.textPrimary },
  sub: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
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
  figure: { ...typography.h3, fontWeight: '700', fontVariant: ['tabular-nums'], color: theme.textPrimary },
  caption: { ...typography.tiny, letterSpacing: 1, color: theme.textSecondary },
}));
