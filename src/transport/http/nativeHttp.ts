import axios, {
  AxiosError,
  CanceledError,
  type AxiosResponse,
  type InternalAxiosRequestConfig,
} from 'axios';
import { getMobilePlatform, getMobilePlugin, type MobilePlugins } from '#shell/hosts/mobile.ts';

type NativeHttp = MobilePlugins['NativeHttp'];
type NativeAnswer = Awaited<ReturnType<NativeHttp['request']>>;

function findNativeHttp(platforms: readonly string[]): NativeHttp | undefined {
  const platform = getMobilePlatform();
  if (!platform || !platforms.includes(platform)) return undefined;
  return getMobilePlugin<NativeHttp>('NativeHttp', ['request']);
}

export const findAndroidNativeHttp = (): NativeHttp | undefined => findNativeHttp(['android']);

/** Sends the request through the mobile shell, whose transport knows no CORS. Nothing where there is no such shell. */
export function sendNatively(
  config: InternalAxiosRequestConfig,
): Promise<AxiosResponse> | undefined {
  const plugin = findNativeHttp(['android', 'ios']);
  return plugin && send(plugin, config);
}

async function send(
  plugin: NativeHttp,
  config: InternalAxiosRequestConfig,
): Promise<AxiosResponse> {
  const wantsBytes = config.responseType === 'arraybuffer' || config.responseType === 'blob';
  if (config.data === undefined) config.headers.setContentType(null);
  const timeLimit = config.timeout || 30_000;
  const request = plugin.request({
    url: axios.getUri(config),
    method: config.method!.toUpperCase(),
    headers: config.headers.toJSON(true) as Record<string, string>,
    data: config.data,
    responseType: wantsBytes ? 'arraybuffer' : config.responseType === 'text' ? 'text' : 'json',
    connectTimeout: timeLimit,
    readTimeout: timeLimit,
    disableRedirects: true,
  });
  const answer = await interruptible(request, config);
  const response: AxiosResponse = {
    status: answer.status,
    statusText: '',
    headers: Object.fromEntries(
      Object.entries(answer.headers).map(([name, value]) => [name.toLowerCase(), value]),
    ),
    data: wantsBytes ? readBytes(answer, config.responseType === 'blob') : answer.data,
    config,
  };
  if (answer.status >= 200 && answer.status < 300) return response;
  throw new AxiosError(
    `Request failed with status code ${answer.status}`,
    answer.status >= 500 ? AxiosError.ERR_BAD_RESPONSE : AxiosError.ERR_BAD_REQUEST,
    config,
    undefined,
    response,
  );
}

/** The plugin cannot be stopped: an abort or the end of the time only stops the waiting for it. */
async function interruptible(
  request: Promise<NativeAnswer>,
  config: InternalAxiosRequestConfig,
): Promise<NativeAnswer> {
  const signal = config.signal as AbortSignal | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let cancel = (): void => {};
  const interruption = new Promise<never>((_, reject) => {
    cancel = () => reject(new CanceledError(undefined, config));
    signal?.addEventListener('abort', cancel);
    if (!config.timeout) return;
    const message = `timeout of ${config.timeout}ms exceeded`;
    timer = setTimeout(
      () => reject(new AxiosError(message, AxiosError.ECONNABORTED, config)),
      config.timeout,
    );
  });
  try {
    return await Promise.race([request, interruption]);
  } catch (failure) {
    if (axios.isAxiosError(failure)) throw failure;
    const message = failure instanceof Error ? failure.message : String(failure);
    throw new AxiosError(message, AxiosError.ERR_NETWORK, config);
  } finally {
    clearTimeout(timer);
    signal?.removeEventListener('abort', cancel);
  }
}

/** Bytes arrive as Base64; but an answer in JSON arrives parsed, whatever was asked for. */
function readBytes({ headers, data }: NativeAnswer, asBlob: boolean): ArrayBuffer | Blob {
  const contentType =
    Object.entries(headers).find(([name]) => name.toLowerCase() === 'content-type')?.[1] ??
    'application/octet-stream';
  const bytes =
    typeof data !== 'string' || contentType.includes('json')
      ? new TextEncoder().encode(JSON.stringify(data))
      : Uint8Array.from(atob(data), (character) => character.charCodeAt(0));
  return asBlob ? new Blob([bytes], { type: contentType }) : bytes.buffer;
}
