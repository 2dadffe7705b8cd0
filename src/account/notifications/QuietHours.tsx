/*
 * Lets the user switch quiet hours on and pick a start and an end on the full hour. The values
 * come from `shown` and go out through `onChange`, so the only state kept here is which end is
 * being edited. Tapping an end opens a strip of hours for it, and choosing an hour reports the
 * change and closes the strip.
 */
import { useRef, useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import type { NotificationPreferences } from '#/api/notifications';
import { useT } from '#/i18n';
import { Chip } from '#/ui/parts/Chip';
import { RowCard } from '#/ui/settings';
import { radius, themedStyles, typography } from '#/ui/theme';
import { SwitchRow } from '../parts/SwitchRow';

/**
 * The names double as keys of the preferences, so they index `shown` and form the change that is
 * sent.
 */
type End = 'quiet_start' | 'quiet_end';

/**
 * Runs from 00:00 to 23:00. The zero padding matters because a stored hour is matched as an exact
 * string.
 */
const HOURS = Array.from({ length: 24 }, (_, hour) => `${String(hour).padStart(2, '0')}:00`);

const ENDS = [
  { end: 'quiet_start', label: 'notificationSettings.from' },
  { end: 'quiet_end', label: 'notificationSettings.to' },
] as const;

interface Props {
  shown: NotificationPreferences;
  onChange: (change: Partial<NotificationPreferences>) => void;
}

/** The switch of the quiet hours, with their start and end. */
export function QuietHours({ shown, onChange }: Props) {
  const t = useT();
  const styles = useStyles();
  // One value for both ends, so opening one closes the other; null means that neither is open.
  const [openEnd, setOpenEnd] = useState<End | null>(null);
  const isOn = shown.quiet_hours_enabled === true;

  // The strip is keyed by its end, so switching from start to end mounts a new one that scrolls to
  // its own hour.
  return (
    <>
      <RowCard>
        <SwitchRow
          label={t('notificationSettings.hold_nonurgent_alerts')}
          line={t('notificationSettings.held_until_quiet_hours_end')}
          value={isOn}
          onChange={(value) => onChange({ quiet_hours_enabled: value })}
        />
      </RowCard>
      {isOn && (
        <View style={styles.ends}>
          {ENDS.map(({ end, label }) => (
            <Pressable
              key={end}
              role="button"
              aria-expanded={end === openEnd}
              onPress={() => setOpenEnd(end === openEnd ? null : end)}
              style={({ pressed }) => [styles.end, end === openEnd && styles.openEnd, pressed && styles.pressed]}
            >
              <Text style={styles.endLabel}>{t(label)}</Text>
              <Text style={styles.hour}>{shown[end]}</Text>
            </Pressable>
          ))}
        </View>
      )}
      {openEnd && (
        <HourStrip
          key={openEnd}
          chosen={shown[openEnd]}
          onChoose={(hour) => {
            onChange({ [openEnd]: hour });
            setOpenEnd(null);
          }}
        />
      )}
    </>
  );
}

/**
 * Used by the styles and by the scroll offset alike. The offset fits as long as no chip grows
 * beyond this minimum width.
 */
const CHIP_WIDTH = 72;
const GAP = 8;

/** Scrolls to the chosen hour when it opens. */
function HourStrip({ chosen, onChoose }: { chosen: string; onChoose: (hour: string) => void }) {
  const styles = useStyles();
  const strip = useRef<ScrollView>(null);
  // Leaves the hour before the chosen one in view: 22:00 has index 22, so the strip starts at 21 *
  // 80 = 1680. For 00:00, or a value not in the list, the result is held at 0.
  const start = Math.max(0, HOURS.indexOf(chosen) - 1) * (CHIP_WIDTH + GAP);
  // Scrolling waits for the content's size, since before that there is nothing to scroll across.
  return (
    <ScrollView
      ref={strip}
      horizontal
      onContentSizeChange={() => strip.current?.scrollTo({ x: start, animated: false })}
      showsHorizontalScrollIndicator={false}
      role="radiogroup"
      contentContainerStyle={styles.strip}
    >
      {HOURS.map((hour) => (
        <Chip
          key={hour}
          role="radio"
          label={hour}
          isChosen={hour === chosen}
          onPress={() => onChoose(hour)}
          style={styles.chip}
        />
      ))}
    </ScrollView>
  );
}

const useStyles = themedStyles((theme) => ({
  ends: { flexDirection: 'row', gap: GAP },
  end: {
    flex: 1,
    gap: 2,
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderRadius: radius.md,
    borderWidth: 1,
    borderColor: theme.border,
    backgroundColor: theme.surface,
  },
  openEnd: { borderColor: theme.accent },
  pressed: { opacity: 0.7 },
  endLabel: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  hour: { ...typography.h3, lineHeight: 26, fontVariant: ['tabular-nums'], color: theme.textPrimary },
  strip: { gap: GAP },
  chip: { minWidth: CHIP_WIDTH },
}));
