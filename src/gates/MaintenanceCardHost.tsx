import { useSyncExternalStore } from 'react';
import { Text } from 'react-native';
import { ModalCard, SecureModal } from '#/ui/modal';
import { colors, typography } from '#/ui/theme';
import { backBy, maintenanceCard } from './maintenance';

/** Shows why a sub-app is closed. */
export function MaintenanceCardHost() {
  const notice = useSyncExternalStore(maintenanceCard.subscribe, maintenanceCard.get);
  const when = notice && backBy(notice);
  return (
    <SecureModal visible={notice !== null} onRequestClose={maintenanceCard.close}>
      {notice && (
        <ModalCard
          title={`${notice.appLabel} is under maintenance`}
          message={notice.message?.trim() || 'This app is temporarily unavailable. Please check back soon.'}
          buttons={[{ text: 'OK' }]}
          onPress={maintenanceCard.close}
          onDismiss={maintenanceCard.close}
        >
          {when && (
            <Text style={{ ...typography.bodyBold, color: colors.textPrimary, textAlign: 'center' }}>
              Back by {when}.
            </Text>
          )}
        </ModalCard>
      )}
    </SecureModal>
  );
}
