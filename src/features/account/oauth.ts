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
 * Returns the header that names the client that uses WeChat. The mobile app and the web client have different ids at
 * WeChat, and a code is valid for only one of them.
 */
export const wechatClientOptions = () => ({
  headers: { 'X-Wechat-Client': buildConfig.target === 'shell' ? 'app' : 'web' },
});
