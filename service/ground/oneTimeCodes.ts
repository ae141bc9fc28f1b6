import { randomInt, randomUUID } from 'node:crypto';
import { Refusal } from './refusal.ts';

const lifetimeSeconds = 600;
const wrongTries = 5;

/** What a code proves; one sent for one purpose is worth nothing for another. */
export type Purpose = 'register' | 'login' | 'bind' | 'reset_password' | 'sms';

export interface SentCode {
  /** The address or number that it was sent to. */
  to: string;
  purpose: Purpose;
  code: string;
  verificationId: string;
  expiresAt: number;
  triesLeft: number;
}

/** Codes that a real service would send by mail or SMS: here they appear on the console. */
export class OneTimeCodes {
  /** The codes that can still be used, the newest last. */
  sent: SentCode[] = [];

  /** Sends a code, which takes the place of an earlier one for the same purpose. */
  send(to: string, purpose: Purpose) {
    if (!to) throw new Refusal(400, 'VERIFICATION_TARGET_REQUIRED', 'A code needs a receiver');
    const code = String(randomInt(1_000_000)).padStart(6, '0');
    const verificationId = randomUUID();
    const expiresAt = Date.now() + lifetimeSeconds * 1000;
    this.sent = this.sent.filter((each) => each.to !== to || each.purpose !== purpose);
    this.sent.push({ to, purpose, code, verificationId, expiresAt, triesLeft: wrongTries });
    console.log(`Code for ${to}: ${code}`);
    return { verificationId, cooldownSeconds: 60, expiresInSeconds: lifetimeSeconds };
  }

  /** Accepts a code once, and only for the purpose that it was sent for. Who was told its id must name it. */
  redeem(to: string, purpose: Purpose, code: string, verificationId?: string) {
    const sent = this.sent.find((each) => each.to === to && each.purpose === purpose);
    const usable = sent && sent.triesLeft > 0 && sent.expiresAt > Date.now();
    const isMeant =
      sent?.code === code && (verificationId ?? sent.verificationId) === sent.verificationId;
    if (!usable || !isMeant) {
      if (sent) sent.triesLeft -= 1;
      throw new Refusal(400, 'VERIFICATION_CODE_INVALID', 'The code is wrong or has expired');
    }
    this.sent = this.sent.filter((each) => each !== sent);
  }
}
