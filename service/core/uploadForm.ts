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
  let received = Buffer.alloc(0);
  let fileOffset: number | undefined;
  while (fileOffset === undefined) {
    const { value, done } = await body.next();
    if (done || received.length > fieldsLength)
      throw new ObjectStoreHttpError(400, 'MalformedPOSTRequest');
    received = Buffer.concat([received, value]);
    fileOffset = fileOffsetIn(received);
  }
  const fields = parseFields(received.toString('utf8', 0, fileOffset), `--${boundary}`);

  async function* fileAndEnd() {
    yield received.subarray(fileOffset);
    yield* body;
  }
  async function* file(size: number) {
    let bytesLeft = size;
    let formEnd = '';
    for await (const bytes of fileAndEnd()) {
      const content = bytes.subarray(0, bytesLeft);
      bytesLeft -= content.length;
      if (content.length > 0) yield content;
      formEnd += bytes.toString('latin1', content.length);
      // The file is longer than it should be.
      if (formEnd.length > fieldsLength) break;
    }
    if (bytesLeft > 0 || !formEnd.startsWith(`\r\n--${boundary}--`))
      throw new ObjectStoreHttpError(400, 'InvalidPolicy');
  }
  return { fields, file };
}

/** Returns the offset at which the file begins, or undefined if this part of the form has not arrived yet. */
function fileOffsetIn(form: Buffer) {
  const name = form.indexOf('name="file"');
  const headersEnd = name < 0 ? -1 : form.indexOf('\r\n\r\n', name);
  return headersEnd < 0 ? undefined : headersEnd + 4;
}

/** Returns the values of a form's fields by their names. */
function parseFields(form: string, delimiter: string) {
  const fields = new Map<string, string>();
  for (const part of form.split(delimiter)) {
    const [, name, value] = /name="([^"]*)"[^]*?\r\n\r\n([^]*)\r\n$/.exec(part) ?? [];
    if (name) fields.set(name, value!);
  }
  return fields;
}
