import { buildConfig } from '#base/buildConfig.ts';

/** Proof of identity from a provider such as Apple. */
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

/**
 * Returns the header that says whether the mobile app or the web client uses WeChat. Each has its own id at WeChat, and
 * a code works only with the id for which it was issued.
 */
export const wechatClientOptions = () => ({
  headers: { 'X-Wechat-Client': buildConfig.target === 'shell' ? 'app' : 'web' },
});
