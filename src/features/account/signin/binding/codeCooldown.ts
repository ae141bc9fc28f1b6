import { storedText } from '#base/stored.ts';

/** Returns the stored time at which another code can be sent. The time stays stored until the window is closed. */
const endOf = (key: string) =>
  storedText(`vorlane.code_send_cooldown.${key}`, () => window.sessionStorage);

/** Returns the number of seconds until another code can be sent. */
export function readCodeCooldown(key: string, now = Date.now()): number {
  const end = endOf(key);
  const seconds = Math.ceil((Number(end.read()) - now) / 1000);
  if (Number.isFinite(seconds) && seconds > 0) return seconds;
  end.remove();
  return 0;
}

export function startCodeCooldown(key: string, seconds: number, now = Date.now()): number {
  const whole = Math.max(0, Math.floor(seconds));
  endOf(key).write(String(now + whole * 1000));
  return whole;
}
