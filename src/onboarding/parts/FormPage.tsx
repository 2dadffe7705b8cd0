import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { BalancedText } from '#/platform/balancedText';
import { useTakesFocus } from '#/ui/reader';
import { spacing, themedStyles, typography } from '#/ui/theme';

interface Props {
  /** Where one is on the way. */
  steps?: ReactNode;
  /** A picture above the title. */
  top?: ReactNode;
  title?: string;
  text?: string;
  isCentred?: boolean;
  /** A page without fields: its text stands in the middle of the screen. */
  isStatus?: boolean;
  children?: ReactNode;
  /** What leads on. It stands at the foot, within the thumb's reach, however short the page is. */
  actions?: ReactNode;
}

export function FormPage(props: Props) {
  const { steps, top, title, text, isStatus = false, isCentred = isStatus, children, actions } = props;
  const styles = useStyles();
  const heading = useTakesFocus(title);
  return (
    <View style={styles.page}>
      {steps}
      <View style={[styles.body, isStatus && styles.status]}>
        {top}
        {!!(title || text) && (
          <View style={styles.head}>
            {!!title && (
              <Text ref={heading} role="heading" style={[styles.title, isCentred && styles.centred]}>
                {title}
              </Text>
            )}
            {!!text && <BalancedText style={[styles.text, isCentred && styles.centred]}>{text}</BalancedText>}
          </View>
        )}
        {children}
      </View>
      {!!actions && <View style={styles.actions}>{actions}</View>}
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  page: { flexGrow: 1, paddingTop: spacing.sm, gap: spacing.lg },
  body: { flexGrow: 1, gap: spacing.lg },
  status: { justifyContent: 'center' },
  head: { gap: spacing.sm },
  title: { ...typography.h1, color: theme.textPrimary },
  text: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  centred: { textAlign: 'center' },
  actions: { gap: spacing.sm },
}));
