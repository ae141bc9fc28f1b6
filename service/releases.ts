import type { Controller } from './controller.ts';
import { HttpError } from './core/httpError.ts';

/** Serves the releases of the native applications. This service has none. */
export const releases: Controller = () => {
  const latest = () => {
    throw new HttpError(404, 'APP_RELEASE_NOT_FOUND', 'There is no release for this platform');
  };
  return { calls: [['GET', '/app/releases/latest', 'anyone', latest]] };
};
