import type { IncomingMessage } from 'node:http';
import { ObjectStoreHttpError } from './httpError.ts';

/** More than all fields together ever need. */
const fieldsLength = 64 * 1024;

/** The body as it arrives. Who stops reading can still answer. */
export async function* bodyOf(request: IncomingMessage): AsyncGenerator<Buffer> {
  try {
    yield* request.iterator({ destroyOnReturn: false });
  } catch {
    // A client that vanishes is no news.
    throw new ObjectStoreHttpError(400, 'IncompleteBody');
  }
}

/**
 * Takes what is left of a body that nobody wants: the client sends its next request over the same connection, behind it.
 * Where somebody has begun to read, the stream would not flow by itself any more.
 */
export async function skipRest(request: IncomingMessage) {
  const rest = bodyOf(request);
  try {
    while (!(await rest.next()).done);
  } catch {
    // A client that is gone sends nothing more.
  }
}

/**
 * Reads a form whose last part is the file. That may be a recording of many hours, so it is never held in memory: it
 * is read on by whoever asks for it, who knows how long it has to be.
 */
export async function readUploadForm(request: IncomingMessage) {
  const boundary = /boundary="?([^";]+)/.exec(request.headers['content-type'] ?? '')?.[1];
  const body = bodyOf(request);
  let begun = Buffer.alloc(0);
  let start = 0;
  while (start === 0) {
    const { value, done } = await body.next();
    if (done || begun.length > fieldsLength)
      throw new ObjectStoreHttpError(400, 'MalformedPOSTRequest');
    begun = Buffer.concat([begun, value]);
    start = startOfFile(begun);
  }

  const fields = new Map<string, string>();
  for (const part of begun.toString('utf8', 0, start).split(`--${boundary}`)) {
    const [, name, value] = /name="([^"]*)"[^]*?\r\n\r\n([^]*)\r\n$/.exec(part) ?? [];
    if (name) fields.set(name, value!);
  }

  async function* afterFields() {
    yield begun.subarray(start);
    yield* body;
  }
  async function* file(size: number) {
    let left = size;
    let end = '';
    for await (const bytes of afterFields()) {
      if (left > 0) yield bytes.subarray(0, left);
      end += bytes.toString('latin1', left);
      left = Math.max(0, left - bytes.length);
      if (end.length > fieldsLength) break;
    }
    if (left > 0 || !end.startsWith(`\r\n--${boundary}--`)) {
      throw new ObjectStoreHttpError(400, 'InvalidPolicy');
    }
  }
  return { fields, file };
}

/** Where the bytes of the file begin; 0 until they have. */
function startOfFile(form: Buffer) {
  const name = form.indexOf('name="file"');
  const end = name < 0 ? -1 : form.indexOf('\r\n\r\n', name);
  return end < 0 ? 0 : end + 4;
}
