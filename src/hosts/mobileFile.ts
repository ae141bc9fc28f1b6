import { getMobileShell } from './mobile.ts';

/** The mobile shell serves the phone's files to the page under this path. */
const filePrefix = '/_phone_file_';

function fileAddress(path: string): string {
  const address = getMobileShell()?.fileAddress?.(path);
  if (address && address !== path) return address;
  return `${location.origin}${filePrefix}${path.startsWith('/') ? '' : '/'}${path}`;
}

/** Whether the shell has sent this response. Some shells send files without an HTTP status. */
const isShellAnswer = ({ status, type }: Response, address: string): boolean =>
  status === 0 && type === 'basic' && address.startsWith(location.origin + filePrefix);

/** Reads a file that a plugin of the mobile shell has written. */
export async function readMobileFile(path: string, mimeType: string): Promise<Blob> {
  const address = fileAddress(path);
  const answer = await fetch(address);
  if (!answer.ok && !isShellAnswer(answer, address))
    throw new Error(`NativeRecorder file unreadable: HTTP ${answer.status}`);
  const content = await answer.blob();
  if (content.size === 0) throw new Error('NativeRecorder file is empty');
  return new Blob([content], { type: mimeType });
}
