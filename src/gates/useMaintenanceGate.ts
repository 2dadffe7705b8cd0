import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { navigateRoot } from '#/navigation';
import { currentAccessibleApps } from './accessibleApps';
import { isClosedForMaintenance, maintenanceOf, showMaintenance } from './maintenance';

/** Sends the user home, with the maintenance card, each time the sub-app comes to the front while it is closed. */
export function useMaintenanceGate(appKey: string) {
  useFocusEffect(
    // Needs `useCallback`: a new function would ask again at every render.
    useCallback(() => {
      const app = currentAccessibleApps()?.find(({ app_key }) => app_key === appKey);
      if (!app || !isClosedForMaintenance(app)) return;
      showMaintenance(maintenanceOf(app));
      navigateRoot('Launcher');
    }, [appKey]),
  );
}
