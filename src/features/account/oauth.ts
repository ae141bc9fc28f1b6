import { buildConfig } from '#base/buildConfig.ts';

/** What an account elsewhere gave out as proof that it is the user's. */
export interface OAuthCredential {
  kind: 'authorization_code';
  code: string;
  redirect_uri?: string;
  code_verifier?: string;
  nonce?: string;
}

export const oauthCredential = ({
  code,
  redirect_uri = '',
  code_verifier = '',
  nonce = '',
}: OAuthCredential) => ({ authorization_code: { code, redirect_uri, code_verifier, nonce } });

/** WeChat tells its application from the web, and so does a code that it gave out. */
export const wechatClientOptions = () => ({
  headers: { 'X-Wechat-Client': buildConfig.target === 'shell' ? 'app' : 'web' },
});
