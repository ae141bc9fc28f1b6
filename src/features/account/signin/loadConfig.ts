import { takeAuthConfig } from '#features/account/requestAuthConfig.ts';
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
export async function loadConfig(store: LoginStore): Promise<void> {
  store.setState({ configLoading: true, configFailure: undefined });
  try {
    const config = await takeAuthConfig();
    store.setState(({ mode }) => ({ config, configLoading: false, mode: modeWith(config, mode) }));
  } catch (configFailure) {
    store.setState({ config: undefined, configLoading: false, configFailure });
  }
}
