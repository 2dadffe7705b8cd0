import Ionicons from '@expo/vector-icons/Ionicons';
import { useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { Dialog, SecureModal } from '#/ui/modal';
import { radius, themedStyles, useTheme } from '#/ui/theme';

interface Props {
  categories: readonly { slug: string; label: string }[];
  value?: string;
  onChange: (slug: string) => void;
}

export function CategorySelect({ categories, value, onChange }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const [isOpen, setOpen] = useState(false);
  const chosen = categories.find(({ slug }) => slug === value);
  const close = () => setOpen(false);

  return (
    <>
      <Pressable role="button" aria-expanded={isOpen} onPress={() => setOpen(true)} style={styles.field}>
        <Text style={[styles.value, !chosen && styles.hint]}>{chosen?.label ?? 'Select a category...'}</Text>
        <Ionicons name="chevron-down" size={14} color={theme.textMuted} />
      </Pressable>
      <SecureModal visible={isOpen} onRequestClose={close}>
        <View style={styles.window}>
          <Pressable role="button" aria-label="Close" onPress={close} style={StyleSheet.absoluteFill} />
          <Dialog label="Select a category" style={styles.sheet}>
            <ScrollView>
              {categories.map(({ slug, label }) => (
                <Pressable
                  key={slug}
                  role="button"
                  onPress={() => {
                    onChange(slug);
                    close();
                  }}
                  style={styles.row}
                >
                  <Text style={styles.value}>{label}</Text>
                </Pressable>
              ))}
            </ScrollView>
          </Dialog>
        </View>
      </SecureModal>
    </>
  );
}

const useStyles = themedStyles((theme) => ({
  field: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 48,
    paddingHorizontal: 14,
    backgroundColor: theme.surface,
    borderRadius: radius.field,
    borderWidth: 1,
    borderColor: theme.border,
  },
  value: { flex: 1, fontSize: 14, color: theme.textPrimary },
  hint: { color: theme.textMuted },
  window: { flex: 1, justifyContent: 'flex-end', backgroundColor: 'rgba(0,0,0,0.6)' },
  sheet: {
    maxHeight: '60%',
    backgroundColor: theme.surface,
    borderTopLeftRadius: 16,
    borderTopRightRadius: 16,
    overflow: 'hidden',
  },
  row: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 20,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: theme.border,
  },
}));
