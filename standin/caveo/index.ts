import type { CreateBackEnd } from '../backEnd.ts';
import { under } from '../http.ts';
import { gatewayRoutes } from './gateway.ts';
import { Reports } from './reports.ts';
import { createService } from './service.ts';

/** The client reports: the service that members sign in to, and the gateway that checks numbers without a session. */
export const createCaveo: CreateBackEnd = (world) => {
  const reports = new Reports(world.clock);
  const service = createService(world, reports);
  return {
    prefix: '',
    routes: { ...under('/caveo', service.routes), ...under('/lookup', gatewayRoutes(reports)) },
    control: service.control,
    reset() {
      reports.reset();
      service.reset();
    },
  };
};
