import { group } from './apiGroup.ts';

/**
 * Every group of API calls: its address and the names of its methods, for example
 *
 *     growth: group(async () => (await import('#growth/growthApi.ts')).growthApi, ['checkIn', 'getGrowthHome']),
 *
 * A group is one subject, so that a page loads only the messages that it speaks in.
 */
export const apiGroups = {
  signIn: group(
    async () => (await import('#transport/api/core/signIn.ts')).signInApi,
    [
      'bindWechatPhone',
      'completeOAuthLogin',
      'emailCodeLogin',
      'getAuthConfig',
      'login',
      'logout',
      'oauthLogin',
      'phoneCodeLogin',
      'register',
      'registerWithPhone',
      'resetPassword',
      'resetPasswordWithPhone',
      'sendEmailCode',
      'sendSMSCode',
      'smsLogin',
      'wechatLogin',
    ],
  ),
  account: group(
    async () => (await import('#transport/api/core/account.ts')).accountApi,
    [
      'bindEmail',
      'bindOAuthIdentity',
      'bindPhone',
      'bindWechat',
      'changePassword',
      'createCliLoginTicket',
      'deleteMe',
      'getMe',
      'getPasswordStatus',
      'getUserOnboarding',
      'setPassword',
      'submitUserOnboardingAnswer',
      'unbindOAuthIdentity',
      'updateMe',
      'updateMyAvatar',
    ],
  ),
  miniProgramAuth: group(
    async () => (await import('#transport/session/miniProgramAuthApi.ts')).miniProgramAuthApi,
    ['exchangeWechatMiniProgramLogin'],
  ),
  clientErrors: group(() => import('#transport/api/reportClientError.ts'), ['reportClientError']),
};
