import { loadInto } from '#base/loading.ts';
import { takeAuthConfig } from '#features/account/requestAuthConfig.ts';
import { useAuthConfigStore } from '#features/account/session/authConfigStore.ts';
import type { AuthConfig } from '#features/account/session/authConfig.ts';
import { canRegister, capabilitiesOf } from './capabilities.ts';
import type { LoginMode, LoginStore } from './loginStore.ts';

/** What the page goes on with. Who came to register, where nobody can, or who can only come in with a code begins with one. */
function modeWith(config: AuthConfig, mode: LoginMode): LoginMode {
  const can = capabilitiesOf(config, { wechat: false, apple: false, miniProgram: false });
  if (mode === 'register') return canRegister(can) ? mode : 'sms';
  return can.codeSignIn && !can.passwordSignIn ? 'sms' : mode;
}

/** Fills the page with the ways in that the service offers. */
export const loadConfig = (store: LoginStore): Promise<void> =>
  loadInto(store.setState, async () => {
    const config = await takeAuthConfig();
    // What the visitor sees once inside asks for the same.
    useAuthConfigStore.setState({ config, error: undefined });
    return { config, mode: modeWith(config, store.getState().mode) };
  });
