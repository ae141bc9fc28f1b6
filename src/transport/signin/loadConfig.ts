import { signInApi } from '#transport/api/core/signIn.ts';
import type { AuthConfig } from '#transport/session/authConfig.ts';
import type { ReferralAttribution } from '#transport/session/referral.ts';
import { canRegister, capabilitiesOf } from './capabilities.ts';
import type { LoginMode, LoginStore } from './loginStore.ts';

/** Who can only come in with a code begins there, unless they were sent here to register. */
function firstMode(
  config: AuthConfig,
  referral: ReferralAttribution | undefined,
): { mode?: LoginMode } {
  const can = capabilitiesOf(config, { wechat: false, apple: false, miniProgram: false });
  const registers = referral !== undefined && canRegister(can);
  return can.codeSignIn && !can.passwordSignIn && !registers ? { mode: 'sms' } : {};
}

/** Asks the service which ways in it offers. The page is of no use without, so the call comes with it. */
export async function loadConfig(
  store: LoginStore,
  referral: ReferralAttribution | undefined,
): Promise<void> {
  store.setState({ configLoading: true, configFailure: undefined });
  try {
    const config = await signInApi.getAuthConfig();
    store.setState({ config, configLoading: false, ...firstMode(config, referral) });
  } catch (configFailure) {
    store.setState({ config: undefined, configLoading: false, configFailure });
  }
}
