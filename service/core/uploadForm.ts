import type { IncomingMessage } from 'node:http';
import { ObjectStoreHttpError } from './httpError.ts';

/** Size limit of all form fields together, without the file. */
const fieldsLength = 64 * 1024;

/**
 * Yields the body of a request. If the caller stops reading, the connection stays open, so that the service can still
 * respond.
 */
export async function* bodyOf(request: IncomingMessage): AsyncGenerator<Buffer> {
  try {
    yield* request.iterator({ destroyOnReturn: false });
  } catch {
    // The client has disconnected, which is no fault of the service.
    throw new ObjectStoreHttpError(400, 'IncompleteBody');
  }
}

/**
 * Reads and drops the rest of a body, so that the connection can be used again. `request.resume()` doesn't work once
 * somebody has begun to read the body.
 */
export async function skipRest(request: IncomingMessage) {
  const remainingBody = bodyOf(request);
  try {
    while (!(await remainingBody.next()).done);
  } catch {
    // The client has disconnected, so there is no rest.
  }
}

/**
 * Reads an upload form, whose last part is the file. `file` yields the file's content in pieces, and throws if its size
 * is wrong.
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
    let bytesLeft = size;
    let end = '';
    for await (const bytes of afterFields()) {
      if (bytesLeft > 0) yield bytes.subarray(0, bytesLeft);
      end += bytes.toString('latin1', bytesLeft);
      bytesLeft = Math.max(0, bytesLeft - bytes.length);
      if (end.length > fieldsLength) break;
    }
    if (bytesLeft > 0 || !end.startsWith(`\r\n--${boundary}--`)) {
      throw new ObjectStoreHttpError(400, 'InvalidPolicy');
    }
  }
  return { fields, file };
}

/** Returns the offset at which the file begins, or 0 if this part of the form has not arrived yet. */
function startOfFile(form: Buffer) {
  const name = form.indexOf('name="file"');
  const end = name < 0 ? -1 : form.indexOf('\r\n\r\n', name);
  return end < 0 ? 0 : end + 4;
}
