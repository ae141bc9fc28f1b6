import { timestampFromDate, timestampFromMs } from '@bufbuild/protobuf/wkt';
import type { Grants } from './grants.ts';
import { ObjectStoreHttpError } from './httpError.ts';
import type { State } from './state.ts';

const hourSeconds = 60 * 60;
/** The year 9999, in seconds since the epoch. */
const foreverSeconds = 253_402_300_799;
const accessKey = 'local';

const inSeconds = (seconds: number) => Math.floor(Date.now() / 1000) + seconds;

const folderOf = (key: string) => key.replace(/[^/]*$/, '');

/** What a signed form allows a client to upload. */
interface UploadPolicy {
  key: string;
  contentType: string;
  size: number;
  sha256?: string;
  grant?: string;
  expiresAt: string;
}

/**
 * Issues the signed addresses and forms with which clients read and upload objects, and checks them when they are used.
 * They work as long as the condition in their grant is true.
 */
export class ObjectAddresses {
  constructor(
    private readonly state: State,
    private readonly grants: Grants,
  ) {}

  /** Returns an address at which the object can be read for an hour. Browsers save the file under the given name. */
  forReading(host: string, key: string, { grant = '', filename = '' } = {}) {
    const expires = inSeconds(hourSeconds);
    const url = this.#signedUrl(host, key, { method: 'GET', signedKey: key, expires, grant });
    return {
      url: filename ? `${url}&${new URLSearchParams({ filename }).toString()}` : url,
      expiresAt: timestampFromMs(expires * 1000),
    };
  }

  /** Returns an address that never expires. Used for pictures that many pages show. */
  lasting(key: string) {
    const Signature = this.#sign('GET', key, foreverSeconds, '');
    const query = new URLSearchParams({ Expires: String(foreverSeconds), Signature });
    return `/objects/${key}?${query.toString()}`;
  }

  /** Returns an address to which the object can be uploaded for an hour. */
  forWriting(host: string, key: string, grant: string) {
    const expires = inSeconds(hourSeconds);
    return {
      url: this.#signedUrl(host, key, { method: 'PUT', signedKey: key, expires, grant }),
      expiresAt: timestampFromMs(expires * 1000),
    };
  }

  /**
   * Returns an address for uploads into the key's folder, which works for a day. Clients replace the filename at the end
   * of the address.
   */
  forWritingInFolder(host: string, key: string, grant: string) {
    const expires = inSeconds(24 * hourSeconds);
    return this.#signedUrl(host, key, { method: 'PUT', signedKey: folderOf(key), expires, grant });
  }

  #signedUrl(
    host: string,
    key: string,
    address: { method: string; signedKey: string; expires: number; grant: string },
  ) {
    const { method, signedKey, expires, grant } = address;
    const query = new URLSearchParams({
      Expires: String(expires),
      Signature: this.#sign(method, signedKey, expires, grant),
      ...(grant && { Grant: grant }),
    });
    return `http://${host}/objects/${key.split('/').map(encodeURIComponent).join('/')}?${query}`;
  }

  #sign(...address: [method: string, key: string, expires: number, grant: string]) {
    return this.state.sign('object address', JSON.stringify(address));
  }

  /** Throws unless the query of an address allows this method for the object. */
  check(method: string, key: string, query: URLSearchParams) {
    const expires = Number(query.get('Expires'));
    const grant = query.get('Grant') ?? '';
    const signatures = [key, folderOf(key)].map((signedKey) =>
      this.#sign(method, signedKey, expires, grant),
    );
    if (!signatures.includes(query.get('Signature') ?? ''))
      throw new ObjectStoreHttpError(403, 'SignatureDoesNotMatch');
    if (expires * 1000 < Date.now()) throw new ObjectStoreHttpError(403, 'AccessDenied');
    this.grants.expect(grant);
  }

  /**
   * Returns a form with which a client can upload the object once. A form with `sha256` accepts only the file with this
   * digest, but any number of times.
   */
  uploadForm(
    host: string,
    key: string,
    contentType: string,
    size: number,
    { sha256 = '', grant = '' } = {},
  ) {
    const expiresAt = new Date(Date.now() + hourSeconds * 1000);
    const conditions = { key, contentType, size, sha256, grant, expiresAt };
    const policy = Buffer.from(JSON.stringify(conditions)).toString('base64');
    return {
      uploadUrl: `http://${host}/objects/`,
      method: 'POST',
      formFields: {
        key,
        policy,
        OSSAccessKeyId: accessKey,
        Signature: this.state.sign('upload form', policy),
        'x-oss-forbid-overwrite': String(!sha256),
        'Content-Type': contentType,
      },
      expiresAt: timestampFromDate(expiresAt),
    };
  }

  /** Returns what a form allows to upload. Throws if its signature is wrong or it has expired. */
  policyOf(formFields: Map<string, string>): UploadPolicy {
    const signedPolicy = formFields.get('policy') ?? '';
    if (formFields.get('Signature') !== this.state.sign('upload form', signedPolicy))
      throw new ObjectStoreHttpError(403, 'SignatureDoesNotMatch');
    const policy = JSON.parse(Buffer.from(signedPolicy, 'base64').toString()) as UploadPolicy;
    if (new Date(policy.expiresAt) < new Date())
      throw new ObjectStoreHttpError(403, 'AccessDenied');
    return policy;
  }
}
