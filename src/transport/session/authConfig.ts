import type {
  AuthProviders,
  GetAuthConfigResponse,
} from '#schema/vorlane/identity/v1/auth_config_pb.ts';

/** What may be done with one way of signing in. */
export interface ProviderCapability {
  /** "phone", "email", "wechat", "apple", "wechat_miniprogram_phone" … */
  provider: string;
  login_enabled: boolean;
  registration_enabled: boolean;
  binding_enabled: boolean;
  code_delivery_enabled: boolean;
  /** What a new account made this way must bind as well. */
  registration_binding_provider?: string;
}

/** Which ways of signing in the service offers. */
export interface AuthConfig {
  edition: string;
  invite_required: boolean;
  provider_capabilities: ProviderCapability[];
  providers: { sms: boolean; wechat: boolean; feishu: boolean };
}

/** What an older service means, which only switches its providers on and off. */
const capabilitiesOf = ({ sms, wechat }: AuthProviders): ProviderCapability[] => [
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

export function toAuthConfig({
  edition,
  inviteRequired,
  providers,
  providerCapabilities,
}: GetAuthConfigResponse): AuthConfig {
  if (!edition || !providers)
    throw new Error('Invalid API response: auth config edition/providers are required');
  const capabilities = providerCapabilities.map((each) => ({
    provider: each.provider,
    login_enabled: each.loginEnabled,
    registration_enabled: each.registrationEnabled,
    binding_enabled: each.bindingEnabled,
    code_delivery_enabled: each.codeDeliveryEnabled,
    registration_binding_provider: each.registrationBindingProvider || undefined,
  }));
  const { sms, wechat, feishu } = providers;
  return {
    edition,
    invite_required: inviteRequired,
    provider_capabilities: capabilities.length > 0 ? capabilities : capabilitiesOf(providers),
    providers: { sms, wechat, feishu },
  };
}
