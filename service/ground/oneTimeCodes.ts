import { randomInt, randomUUID } from 'node:crypto';
import { Refusal } from './refusal.ts';

const cooldownSeconds = 60;
const lifetimeSeconds = 600;
const wrongTries = 5;

export interface SentCode {
  /** The address or number that it was sent to. */
  to: string;
  purpose: string;
  code: string;
  verificationId: string;
  sentAt: number;
}

/** Codes that a real service would send by mail or SMS: here they appear on the console. */
export class OneTimeCodes {
  sent: (SentCode & { triesLeft: number })[] = [];

  send(to: string, purpose: string) {
    const recent = this.sent.find((each) => each.to === to && each.purpose === purpose);
    if (recent && recent.sentAt + cooldownSeconds * 1000 > Date.now()) {
      throw new Refusal(429, 'RATE_LIMITED', 'A code was sent a moment ago');
    }
    const code = String(randomInt(1_000_000)).padStart(6, '0');
    const verificationId = randomUUID();
    this.sent = this.sent.filter((each) => each !== recent);
    this.sent.push({
      to,
      purpose,
      code,
      verificationId,
      sentAt: Date.now(),
      triesLeft: wrongTries,
    });
    console.log(`Code for ${to} (${purpose}): ${code}`);
    return { verificationId, cooldownSeconds, expiresInSeconds: lifetimeSeconds };
  }

  /** Accepts a code once, within its time and for the purpose it was sent for. */
  redeem(to: string, purpose: string, code: string) {
    const known = this.sent.find((each) => each.to === to && each.purpose === purpose);
    const usable =
      known && known.triesLeft > 0 && known.sentAt + lifetimeSeconds * 1000 > Date.now();
    if (!usable || known.code !== code) {
      if (known) known.triesLeft -= 1;
      throw new Refusal(400, 'VERIFICATION_CODE_INVALID', 'The code is wrong or has expired');
    }
    this.sent = this.sent.filter((each) => each !== known);
  }
}
