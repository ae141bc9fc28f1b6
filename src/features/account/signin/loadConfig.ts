import { loadInto } from '#base/loading.ts';
import { takeAuthConfig } from '#features/account/requestAuthConfig.ts';
import type { AuthConfig } from '#features/account/session/authConfig.ts';
import { useAuthConfigStore } from '#features/account/session/authConfigStore.ts';
import { canRegister, capabilitiesOf } from './capabilities.ts';
import type { LoginMode, LoginStore } from './loginStore.ts';

/**
 * Returns the form to show once the sign-in methods are known. This is the form for one-time codes if the service
 * doesn't support the wanted form.
 */
function modeWith(config: AuthConfig, mode: LoginMode): LoginMode {
  const can = capabilitiesOf(config, { wechat: false, apple: false, miniProgram: false });
  if (mode === 'register') return canRegister(can) ? mode : 'sms';
  return can.codeSignIn && !can.passwordSignIn ? 'sms' : mode;
}

/** Loads the sign-in methods of the service into the page's store. */
export const loadConfig = (store: LoginStore): Promise<void> =>
  loadInto(store.setState, async () => {
    const config = await takeAuthConfig();
    // The pages after the sign-in need the same configuration.
    useAuthConfigStore.setState({ config, error: undefined });
    return { config, mode: modeWith(config, store.getState().mode) };
  });
