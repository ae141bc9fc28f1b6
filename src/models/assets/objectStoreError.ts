/** Thrown if the object store responds to an upload with an error status. */
export class ObjectStoreError extends Error {
  override name = 'ObjectStoreError';

  constructor(
    message: string,
    readonly status: number,
    options?: ErrorOptions,
  ) {
    super(message, options);
  }
}

const longestBody = 16384;
const patienceMs = 5000;

/** Returns the body as text, or an empty text if the body is too long for an error of the object store. */
async function readBody({ body }: Response): Promise<string> {
  const reader = body?.getReader();
  if (!reader) return '';
  const timer = setTimeout(() => void reader.cancel().catch(() => {}), patienceMs);
  const decoder = new TextDecoder();
  let text = '';
  try {
    for (let length = 0; ;) {
      const { done, value } = await reader.read();
      if (done) return text + decoder.decode();
      length += value.length;
      if (length > longestBody) return '';
      text += decoder.decode(value, { stream: true });
    }
  } finally {
    clearTimeout(timer);
    void reader.cancel().catch(() => {});
  }
}

interface StoreDetails {
  code?: string;
  requestId?: string;
}

/**
 * Reads the error code and the request id from the XML of the object store. Returns an empty object for other
 * documents, such as the HTML page of a proxy.
 */
function readDetails(xml: string): StoreDetails {
  const root = new DOMParser().parseFromString(xml, 'application/xml').documentElement;
  if (root.nodeName !== 'Error') return {};
  const textOf = (name: string) => root.querySelector(name)?.textContent?.trim();
  return { code: textOf('Code'), requestId: textOf('RequestId') };
}

const identifier = (text?: string | null) =>
  text && /^[\w-]{1,128}$/.test(text) ? text : undefined;

/**
 * Returns the error for a failed response of the object store. The message contains the error code and the request id,
 * for which the provider's support asks.
 */
export async function objectStoreResponseError(
  response: Response,
  label: string,
): Promise<ObjectStoreError> {
  const { headers, status } = response;
  const bodyDetails = await readBody(response)
    .then(readDetails)
    .catch((): StoreDetails => ({}));
  const code = identifier(bodyDetails.code);
  const requestId = identifier(
    headers.get('x-oss-request-id') ?? headers.get('x-tos-request-id') ?? bodyDetails.requestId,
  );
  const details = [code, requestId && `request=${requestId}`].filter(Boolean).join('; ');
  return new ObjectStoreError(`${label} HTTP ${status}${details && ` [${details}]`}`, status);
}
