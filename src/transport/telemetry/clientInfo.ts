import '#unbuilt.ts';
import { type ClientInfo, ClientInfoSchema, ClientPlatform } from '#schema/common/v1/client_pb.ts';
import { create } from '#schema/runtime.ts';
import { getAppVersion } from '#shell/hosts/facts.ts';

/** The application, host and device that an event or a sign-up comes from. */
export const getClientInfo = (): ClientInfo =>
  create(ClientInfoSchema, {
    platform: ClientPlatform.WEB,
    runtime: 'browser',
    appVersion: getAppVersion(),
  });
