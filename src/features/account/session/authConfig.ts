import type { GetAuthConfigResponse } from '#schema/vorlane/identity/v1/auth_config_pb.ts';
import { type PlainReply, readPlainReply } from '#transport/calls/plainReply.ts';
import { invalidReply } from '#transport/calls/replyChecks.ts';

/** What the service allows for one sign-in method. */
export interface ProviderCapability {
  /** For example "phone", "email", "wechat", "apple" or "wechat_miniprogram_phone". */
  provider: string;
  login_enabled: boolean;
  registration_enabled: boolean;
  binding_enabled: boolean;
  code_delivery_enabled: boolean;
  /** Sign-in method that a new account must bind as well. */
  registration_binding_provider?: string;
}

/** Sign-in methods that the service offers. */
export interface AuthConfig {
  edition: string;
  invite_required: boolean;
  provider_capabilities: ProviderCapability[];
  providers: { sms: boolean; wechat: boolean; feishu: boolean };
}

/** Returns the capabilities for an older service, which only says whether each provider is enabled. */
const capabilitiesOf = ({ sms, wechat }: AuthConfig['providers']): ProviderCapability[] => [
  {
    provider: 'phone',
    login_enabled: sms,
    registration_enabled: sms,
    binding_enabled: sms,
    code_delivery_enabled: sms,
  },
  {
    provider: 'wechat',
    login_enabled: wechat,
    registration_enabled: wechat,
    binding_enabled: wechat,
    code_delivery_enabled: false,
    registration_binding_provider: 'phone',
  },
];

export function readAuthConfig(body: unknown): AuthConfig {
  const reply: PlainReply<GetAuthConfigResponse> = readPlainReply(body);
  const { edition, inviteRequired = false, providerCapabilities = [] } = reply;
  if (!edition || !reply.providers)
    throw invalidReply('auth config edition/providers are required');
  const { sms = false, wechat = false, feishu = false } = reply.providers;
  const providers = { sms, wechat, feishu };
  const capabilities = providerCapabilities.map((each) => ({
    provider: each.provider ?? '',
    login_enabled: each.loginEnabled ?? false,
    registration_enabled: each.registrationEnabled ?? false,
    binding_enabled: each.bindingEnabled ?? false,
    code_delivery_enabled: each.codeDeliveryEnabled ?? false,
    registration_binding_provider: each.registrationBindingProvider || undefined,
  }));
  return {
    edition,
    invite_required: inviteRequired,
    provider_capabilities: capabilities.length > 0 ? capabilities : capabilitiesOf(providers),
    providers,
  };
}
