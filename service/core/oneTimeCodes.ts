import { createHash, randomInt, randomUUID } from 'node:crypto';
import { plainIdentifier } from '#models/accounts/plainIdentifier.ts';
import { HttpError, TooManyTries } from './httpError.ts';
import type { ApiRequest } from './routeTypes.ts';

const lifetimeSeconds = 600;
const cooldownSeconds = 60;
const wrongTries = 5;

/** What a code proves; one sent for one purpose is worth nothing for another. */
export type Purpose = 'register' | 'login' | 'bind' | 'reset_password' | 'sms';

interface Proof {
  /** The address or number that the code was sent to. */
  to: string;
  purpose: Purpose;
  code: string;
  /** Who was told it must name it. */
  verificationId?: string;
}

export interface SentCode extends Required<Proof> {
  sentAt: number;
  /** Who has asked for it. */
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

/** Telephones like to begin an address with a capital, and people write their number in several ways. */
export const isSameAddress = (one: string, other: string) =>
  plainIdentifier(one).toLowerCase() === plainIdentifier(other).toLowerCase();

/** Codes that a real service would send by mail or SMS: here they appear on the console. */
export class OneTimeCodes {
  /** The codes that can still be used, the newest last. */
  sent: SentCode[] = [];
  /** They count for the address: a new code brings no new tries. */
  #wrongTries: { to: string; at: number }[] = [];
  /** What codes and tickets have led to, by the requests that brought them. */
  readonly #outcomes = new Map<string, unknown>();

  /**
   * Sends a code, which takes the place of an earlier one for the same purpose. Who asks again at once has not heard of
   * the one that is on its way.
   */
  send(call: ApiRequest, to: string, purpose: Purpose) {
    if (!to) throw new HttpError(400, 'VERIFICATION_TARGET_REQUIRED', 'A code needs a receiver');
    this.#expectTriesLeft(to);
    const visitor = call.visitor();
    const earlier = this.#find(to, purpose);
    if (earlier && secondsSince(earlier.sentAt) < cooldownSeconds) {
      if (earlier.visitor === visitor) return answerAbout(earlier);
      throw new HttpError(429, 'RATE_LIMITED', 'A code was sent a moment ago');
    }
    const code = String(randomInt(1_000_000)).padStart(6, '0');
    const sent = { to, purpose, code, verificationId: randomUUID(), sentAt: Date.now(), visitor };
    this.sent = this.sent.filter((each) => each !== earlier);
    this.sent.push(sent);
    console.log(`Code for ${to}: ${code}`);
    return answerAbout(sent);
  }

  /** Does what a code allows, once, and only what it was sent for. */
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

  /** A visitor who says the same again, because the answer got lost, is told what has come of it. */
  once<Outcome>(call: ApiRequest, work: () => Outcome): Outcome {
    const request = digestOf(call);
    if (this.#outcomes.has(request)) return this.#outcomes.get(request) as Outcome;
    const outcome = work();
    this.#outcomes.set(request, outcome);
    setTimeout(() => this.#outcomes.delete(request), lifetimeSeconds * 1000).unref();
    return outcome;
  }

  /** Whoever is signed out does not come back by saying the same again. */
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
