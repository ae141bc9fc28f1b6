/** The object store answered, but did not take the bytes. */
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
const patience = 5000;

/** The body as text; empty when it is too long to be an error of the store. */
async function readBody({ body }: Response): Promise<string> {
  const reader = body?.getReader();
  if (!reader) return '';
  const timer = setTimeout(() => void reader.cancel().catch(() => {}), patience);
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

/** What the store's XML tells. Texts that are not plain identifiers are none of its own. */
function readDetails(xml: string): StoreDetails {
  const root = new DOMParser().parseFromString(xml, 'application/xml').documentElement;
  if (root.nodeName !== 'Error') return {};
  const textOf = (name: string) => root.querySelector(name)?.textContent?.trim();
  return { code: textOf('Code'), requestId: textOf('RequestId') };
}

const identifier = (text?: string | null) =>
  text && /^[\w-]{1,128}$/.test(text) ? text : undefined;

/** The failure that an answer of the object store stands for, with what its support asks for. */
export async function objectStoreResponseError(
  response: Response,
  label: string,
): Promise<ObjectStoreError> {
  const { headers, status } = response;
  const told = await readBody(response)
    .then(readDetails)
    .catch((): StoreDetails => ({}));
  const code = identifier(told.code);
  const requestId = identifier(
    headers.get('x-oss-request-id') ?? headers.get('x-tos-request-id') ?? told.requestId,
  );
  const details = [code, requestId && `request=${requestId}`].filter(Boolean).join('; ');
  return new ObjectStoreError(`${label} HTTP ${status}${details && ` [${details}]`}`, status);
}
