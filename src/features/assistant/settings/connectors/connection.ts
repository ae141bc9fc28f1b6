import { isInAppPath } from '#features/account/session/returnPath.ts';
import { getPublicSiteOrigin } from '#hosts/facts.ts';
import { appRoutes } from '#routing/paths.ts';
import type { Connector, ConnectorProvider } from './calls.ts';

export const connectorsSettingsPath = appRoutes.assistantSettingsSection('connectors');

const soonMs = 30 * 24 * 60 * 60 * 1000;

/** Whether the connection ends soon, so that the user should renew it. */
export const needsReauthorizeSoon = (
  { status, reauthorize_by }: Pick<Connector, 'status' | 'reauthorize_by'>,
  now = Date.now(),
): boolean =>
  status === 'active' && reauthorize_by !== undefined && Date.parse(reauthorize_by) <= now + soonMs;

/** Returns the address to which the provider redirects the user. */
export const connectorCallbackUrl = (provider: ConnectorProvider): string =>
  `${getPublicSiteOrigin()}/connectors/${provider}/callback`;

/**
 * Returns the path to open after connecting. A path that would lead to another site is replaced by the settings page.
 */
export const safeReturnPath = (path: string): string =>
  isInAppPath(path) ? path : connectorsSettingsPath;

/** Returns the names of the connected account and its organization, as far as they are known. */
export const accountText = ({
  account_name,
  organization_name,
}: Pick<Connector, 'account_name' | 'organization_name'>): string =>
  [account_name, organization_name].filter(Boolean).join(' · ');
