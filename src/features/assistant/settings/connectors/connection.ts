import { isInAppPath } from '#features/account/session/returnPath.ts';
import { getPublicSiteOrigin } from '#hosts/facts.ts';
import { appRoutes } from '#routing/paths.ts';
import type { Connector, ConnectorProvider } from './calls.ts';

export const connectorsSettingsPath = appRoutes.assistantSettingsSection('connectors');

const soon = 30 * 24 * 60 * 60 * 1000;

/** Whether the user had better agree anew, before the connection ends. */
export const needsReauthorizeSoon = (
  { status, reauthorize_by }: Pick<Connector, 'status' | 'reauthorize_by'>,
  now = Date.now(),
): boolean =>
  status === 'active' && reauthorize_by !== undefined && Date.parse(reauthorize_by) <= now + soon;

/** Where a provider leads back to. */
export const connectorCallbackUrl = (provider: ConnectorProvider): string =>
  `${getPublicSiteOrigin()}/connectors/${provider}/callback`;

/** Where to go on after connecting: never to another site, whatever the way back says. */
export const safeReturnPath = (path: string): string =>
  isInAppPath(path) ? path : connectorsSettingsPath;

/** Who is connected, as far as the provider tells. */
export const accountText = ({
  account_name,
  organization_name,
}: Pick<Connector, 'account_name' | 'organization_name'>): string =>
  [account_name, organization_name].filter(Boolean).join(' · ');
