import { waitUnlessAborted } from '#base/abortable.ts';
import { fromBase64 } from '#hosts/base64.ts';
import { getMobilePlatform, getMobilePlugin, type MobilePlugins } from '#hosts/mobile.ts';
import type { HttpResponse, OutgoingRequest } from './httpRequest.ts';

type NativeHttp = MobilePlugins['NativeHttp'];
type NativeAnswer = Awaited<ReturnType<NativeHttp['request']>>;
type NativeRequest = OutgoingRequest & {
  responseType: Exclude<OutgoingRequest['responseType'], 'stream'>;
};

function findNativeHttp(platforms: readonly string[]): NativeHttp | undefined {
  const platform = getMobilePlatform();
  if (!platform || !platforms.includes(platform)) return undefined;
  return getMobilePlugin('NativeHttp', ['request']);
}

export const findAndroidNativeHttp = (): NativeHttp | undefined => findNativeHttp(['android']);

/**
 * Sends a request through the mobile shell, to which CORS doesn't apply. Returns undefined for streams, and if there is
 * no mobile shell.
 */
export function sendNatively(
  request: OutgoingRequest,
  signal: AbortSignal,
): Promise<HttpResponse> | undefined {
  const { responseType } = request;
  if (responseType === 'stream') return undefined;
  const plugin = findNativeHttp(['android', 'ios']);
  return plugin && send(plugin, { ...request, responseType }, signal);
}

async function send(
  plugin: NativeHttp,
  { address, method, headers, body, responseType, timeoutMs }: NativeRequest,
  signal: AbortSignal,
): Promise<HttpResponse> {
  const sent = plugin.request({
    url: address,
    method,
    headers,
    data: body,
    responseType: responseType === 'blob' ? 'arraybuffer' : responseType,
    connectTimeout: timeoutMs,
    readTimeout: timeoutMs,
    disableRedirects: true,
  });
  // The plugin can't cancel a request, so only stop waiting for the response.
  const response = await waitUnlessAborted(sent, signal);
  const isFile = responseType === 'blob' || responseType === 'arraybuffer';
  const hasFailed = response.status < 200 || response.status >= 300;
  return {
    status: response.status,
    headers: Object.fromEntries(
      Object.entries(response.headers).map(([name, value]) => [name.toLowerCase(), value]),
    ),
    data: isFile && !hasFailed ? readBytes(response, responseType === 'blob') : response.data,
  };
}

/** Returns the body as bytes. The plugin returns JSON already parsed, and all other files as Base64. */
function readBytes({ headers, data }: NativeAnswer, asBlob: boolean): ArrayBuffer | Blob {
  const contentType =
    Object.entries(headers).find(([name]) => name.toLowerCase() === 'content-type')?.[1] ??
    'application/octet-stream';
  const bytes =
    typeof data !== 'string' || contentType.includes('json')
      ? new TextEncoder().encode(JSON.stringify(data))
      : fromBase64(data);
  return asBlob ? new Blob([bytes], { type: contentType }) : bytes.buffer;
}
