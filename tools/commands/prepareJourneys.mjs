/*
 * Prepares Firefox where possible and the default client build; a failed build exits with code 1.
 */
import { installFirefox } from './browser.mjs';
import { buildClient } from './install.mjs';

installFirefox();
buildClient();
