import { isRecord } from '#base/isRecord.ts';
import { parseUrl } from '#base/parseUrl.ts';

/** The content of `/downloads.json`, which the operators of the site write by hand. */
export interface DownloadManifest {
  /** In the format YYYY-MM-DD. */
  updatedAt: string;
  /** Null until there is a version for iPhones. */
  ios: { testflightUrl: string } | null;
}

/** Thrown if the manifest is missing or isn't JSON. */
export class DownloadManifestUnavailableError extends Error {
  override name = 'DownloadManifestUnavailableError';
  readonly kind = 'unavailable';
}

const address = '/downloads.json';

function requireText(value: unknown, label: string): string {
  const text = typeof value === 'string' ? value.trim() : '';
  if (text === '') throw new Error(`${label} 必须是非空字符串`);
  return text;
}

function requireHttps(value: unknown, label: string): string {
  const text = requireText(value, label);
  const url = parseUrl(text);
  if (!url) throw new Error(`${label} 不是合法 URL：${JSON.stringify(text)}`);
  if (url.protocol !== 'https:') throw new Error(`${label} 必须是 https 地址`);
  return url.href;
}

/** Parses a manifest. If it is invalid, the error tells its author what to correct. */
export function parseDownloadManifest(manifest: unknown): DownloadManifest {
  if (!isRecord(manifest)) throw new Error('downloads.json 必须是对象');
  const updatedAt = requireText(manifest.updated_at, 'updated_at');
  if (!/^\d{4}-\d{2}-\d{2}$/.test(updatedAt)) throw new Error('updated_at 必须是 YYYY-MM-DD');
  const { ios } = manifest;
  if (ios === undefined) throw new Error('ios 缺失（还没开放请显式写 null）');
  if (ios === null) return { updatedAt, ios };
  if (!isRecord(ios)) throw new Error('ios 必须是对象');
  const testflightUrl = requireHttps(ios.testflight_url, 'ios.testflight_url');
  return { updatedAt, ios: { testflightUrl } };
}

export async function fetchDownloadManifest(signal: AbortSignal): Promise<DownloadManifest> {
  const reply = await fetch(address, { cache: 'no-store', signal }).catch((failure: unknown) => {
    signal.throwIfAborted();
    throw new DownloadManifestUnavailableError(`无法获取下载清单 ${address}`, { cause: failure });
  });
  if (!reply.ok) throw new DownloadManifestUnavailableError(`下载清单返回 ${reply.status}`);
  const type = reply.headers.get('content-type') ?? '';
  // A site without this file responds with its start page.
  if (!type.includes('json')) {
    throw new DownloadManifestUnavailableError(
      `下载清单不是 JSON（content-type: ${type || '空'}），多半是 ${address} 没有部署`,
    );
  }
  const manifest: unknown = await reply.json().catch((failure: unknown) => {
    signal.throwIfAborted();
    throw new DownloadManifestUnavailableError('下载清单不是合法 JSON', { cause: failure });
  });
  return parseDownloadManifest(manifest);
}
