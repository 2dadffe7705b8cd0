import type { RouteName } from './routeNames';

/** Tells pages of one route apart. Two colleagues who need help at once have a page each, and Back leads to the first. */
export const pageId = (route: RouteName, params?: object): string | undefined =>
  route === 'AlarmAlert' ? (params as { alarmId?: string } | undefined)?.alarmId : undefined;
