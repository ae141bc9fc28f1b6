import { createHash, randomInt, randomUUID } from 'node:crypto';
import { plainIdentifier } from '#models/accounts/plainIdentifier.ts';
import { HttpError, TooManyTries } from './httpError.ts';
import type { ApiRequest } from './routeTypes.ts';

const lifetimeSeconds = 600;
const cooldownSeconds = 60;
const wrongTries = 5;

/** What a code is for. It isn't accepted for any other purpose. */
export type Purpose = 'register' | 'login' | 'bind' | 'reset_password' | 'sms';

interface Proof {
  /** The mail address or phone number to which the code was sent. */
  to: string;
  purpose: Purpose;
  code: string;
  /** The id that the client got when the code was sent. If the client sends it back, it must match. */
  verificationId?: string;
}

export interface SentCode extends Required<Proof> {
  sentAt: number;
  /** The visitor who requested the code. */
  visitor: string;
}

const digestOf = ({ visitor, uid, path, body }: ApiRequest) =>
  createHash('sha256')
    .update(JSON.stringify([visitor(), uid, path, body]))
    .digest('hex');

const secondsSince = (time: number) => (Date.now() - time) / 1000;

function answerAbout({ verificationId, sentAt }: SentCode) {
  const age = Math.floor(secondsSince(sentAt));
  const [cooldown, life] = [cooldownSeconds - age, lifetimeSeconds - age];
  return { verificationId, cooldownSeconds: cooldown, expiresInSeconds: life };
}

/** Whether two mail addresses or phone numbers are the same, even if they are written differently. */
export const isSameAddress = (one: string, other: string) =>
  plainIdentifier(one).toLowerCase() === plainIdentifier(other).toLowerCase();

/** Creates one-time codes. They appear on the console, as nothing is sent by mail or SMS. */
export class OneTimeCodes {
  /** The codes that can still be used, the newest last. */
  sent: SentCode[] = [];
  /** Wrong codes are counted for each address, so that a new code doesn't allow more attempts. */
  #wrongTries: { to: string; at: number }[] = [];
  /** The results of requests with a code or ticket, by a digest of the request. */
  readonly #outcomes = new Map<string, unknown>();

  /**
   * Sends a code, which replaces an earlier one for the same purpose. If the same visitor requests another code within
   * a minute, the first one stays valid, because it may still arrive.
   */
  send(call: ApiRequest, typed: string, purpose: Purpose) {
    // A code is valid for all spellings of an address. The owner of a similar address must not get it.
    const to = plainIdentifier(typed);
    if (!to)
      throw new HttpError(
        400,
        'VERIFICATION_TARGET_REQUIRED',
        'The mail address or phone number is missing',
      );
    this.#expectTriesLeft(to);
    const visitor = call.visitor();
    const earlier = this.#find(to, purpose);
    if (earlier && secondsSince(earlier.sentAt) < cooldownSeconds) {
      if (earlier.visitor === visitor) return answerAbout(earlier);
      throw new HttpError(429, 'RATE_LIMITED', 'A code was sent less than a minute ago');
    }
    const code = String(randomInt(1_000_000)).padStart(6, '0');
    const sent = { to, purpose, code, verificationId: randomUUID(), sentAt: Date.now(), visitor };
    this.sent = this.sent.filter((each) => each !== earlier);
    this.sent.push(sent);
    console.log(`Code for ${to}: ${code}`);
    return answerAbout(sent);
  }

  /** Runs the work if the code is correct and was sent for this purpose. The code can't be used again. */
  redeem<Outcome>(
    call: ApiRequest,
    { to, purpose, code, verificationId }: Proof,
    work: () => Outcome,
  ): Outcome {
    return this.once(call, () => {
      this.#expectTriesLeft(to);
      const sent = this.#find(to, purpose);
      const isMeant =
        sent?.code === code && (verificationId ?? sent.verificationId) === sent.verificationId;
      if (!isMeant) {
        if (sent) this.#wrongTries.push({ to, at: Date.now() });
        throw new HttpError(400, 'VERIFICATION_CODE_INVALID', 'The code is wrong or has expired');
      }
      const outcome = work();
      this.sent = this.sent.filter((each) => each !== sent);
      return outcome;
    });
  }

  /**
   * Runs the work once for each request. If the response was lost and the client repeats the request, returns the
   * earlier result.
   */
  once<Outcome>(call: ApiRequest, work: () => Outcome): Outcome {
    const request = digestOf(call);
    if (this.#outcomes.has(request)) return this.#outcomes.get(request) as Outcome;
    const outcome = work();
    this.#outcomes.set(request, outcome);
    setTimeout(() => this.#outcomes.delete(request), lifetimeSeconds * 1000).unref();
    return outcome;
  }

  /** Forgets the sign-ins of a user who has signed out. Otherwise, a repeated request would sign them in again. */
  forgetOutcomes(uid: number) {
    for (const [request, outcome] of this.#outcomes)
      if (outcome === uid) this.#outcomes.delete(request);
  }

  #find(to: string, purpose: Purpose) {
    this.sent = this.sent.filter(({ sentAt }) => secondsSince(sentAt) < lifetimeSeconds);
    return this.sent.find((each) => isSameAddress(each.to, to) && each.purpose === purpose);
  }

  #expectTriesLeft(to: string) {
    this.#wrongTries = this.#wrongTries.filter(({ at }) => secondsSince(at) < lifetimeSeconds);
    const tries = this.#wrongTries.filter((each) => isSameAddress(each.to, to));
    const first = tries.at(-wrongTries);
    if (first)
      throw new TooManyTries('There were too many wrong codes', first.at + lifetimeSeconds * 1000);
  }
}
