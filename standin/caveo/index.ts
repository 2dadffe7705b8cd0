import type { CreateBackEnd } from '../backEnd.ts';
import type { Routes } from '../http.ts';
import { gatewayRoutes } from './gateway.ts';
import { Reports } from './reports.ts';
import { createService } from './service.ts';

const under = (prefix: string, routes: Routes): Routes =>
  Object.fromEntries(Object.entries(routes).map(([key, handler]) => [key.replace(' ', ` ${prefix}`), handler]));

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
