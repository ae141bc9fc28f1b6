/*
 * Builds the Chinese console lines that tell which speech model a recording gets and why. The
 * callers pass in the reservation, mode and trigger, and nothing here keeps or changes state.
 * Ordinary news goes through `sayInfo`, while a failed reservation is written as a warning with
 * the same prefix.
 */
import type { TranscriptionModeChoice } from '#features/recorderState/state.ts';
import { twoDigits } from '#i18n/twoDigits.ts';
import { errorCode, errorStatus } from '#transport/failures/errors.ts';
import type { AsrModelReservation, AsrModelTrigger } from './asrModel.ts';

const modes: Record<TranscriptionModeChoice, string> = {
  diarized: '说话人分离（diarized）',
  multilingual: '多语言（multilingual）',
};

const triggers: Record<AsrModelTrigger, string> = {
  page: '录音页就绪',
  mode: '转写模式切换',
  visible: '页面回到前台',
  finished: '上一段录音结束',
  start: '点击录音',
};

const ofMode = (mode: TranscriptionModeChoice): string => `转写模式 ${modes[mode]}`;

const sayInfo = (text: string): void => console.info(`[Vorlane ASR] ${text}`);

/**
 * Uses the time zone of the device, because the `Date` getters return local time.
 */
function clockTime(time: number): string {
  const date = new Date(time);
  return [date.getHours(), date.getMinutes(), date.getSeconds()].map(twoDigits).join(':');
}

/**
 * With the name `sample-sentences` and the display name `Sample sentences`, this gives `Sample
 * sentences（sample-sentences）`. A display name that is blank or equal to the model name is left
 * out, so the name doesn't appear twice.
 */
export function asrModelLabel({ modelName, displayName }: AsrModelReservation): string {
  if (!modelName) return '转写服务默认模型（转写服务未提供模型目录）';
  const name = displayName.trim();
  return name && name !== modelName ? `${name}（${modelName}）` : modelName;
}

/** Describes the model, and whether it is the default or was chosen by a routing rule. */
const choiceOf = (reservation: AsrModelReservation): string =>
  `${asrModelLabel(reservation)} · ${
    !reservation.modelName || reservation.defaultModel ? '默认模型' : '路由规则选定'
  }`;

/**
 * A status takes precedence over the error's own message. `filter(Boolean)` drops a missing error
 * code, so that the text ends after `HTTP 501` without a dangling separator.
 */
export function asrErrorText(failure: unknown): string {
  const status = errorStatus(failure);
  if (status) return ['HTTP ' + status, errorCode(failure)].filter(Boolean).join(' · ');
  if (failure instanceof Error && failure.message) return `${failure.name}: ${failure.message}`;
  return String(failure);
}

export function logReservation(reservation: AsrModelReservation, trigger: AsrModelTrigger): void {
  const { expiresAt, mode } = reservation;
  // Compares with undefined instead of testing for truth, so a time of 0 would still be printed as
  // a time.
  const expiry = expiresAt === undefined ? '保留截止时间未知' : `保留至 ${clockTime(expiresAt)}`;
  sayInfo(
    `下一次录音将使用：${choiceOf(reservation)} · ${expiry} · ${ofMode(mode)} · 触发：${triggers[trigger]}`,
  );
}

export function logFailedReservation(
  failure: unknown,
  mode: TranscriptionModeChoice,
  trigger: AsrModelTrigger,
  isUnsupported: boolean,
): void {
  // This flag only selects the wording. The caller has already decided whether to pause further
  // requests.
  const reason = isUnsupported ? '后端尚未提供该接口' : '预先确定失败';
  console.warn(
    `[Vorlane ASR] 下一次录音的 ASR 模型${reason}（${asrErrorText(failure)}）· ${ofMode(mode)} · 触发：${triggers[trigger]} · 新录音将由服务端在 START 时按路由规则匹配`,
  );
}

export const logSlowReservation = (mode: TranscriptionModeChoice, seconds: number): void =>
  sayInfo(`等待模型预留超过 ${seconds} 秒，先开始录音 · ${ofMode(mode)}`);

export const logContinuedModel = (mode: TranscriptionModeChoice): void =>
  sayInfo(`继续原录音：沿用录音创建时确定的 ASR 模型（不消耗预留）· ${ofMode(mode)}`);

export const logExpectedModel = (reservation: AsrModelReservation): void =>
  sayInfo(`新录音 START：预计使用已预留的 ${choiceOf(reservation)} · ${ofMode(reservation.mode)}`);

/**
 * Only one reason is given. A running request comes first, then a known expiry time, and the
 * general text is used when neither applies.
 */
export function logUnknownModel(
  mode: TranscriptionModeChoice,
  isPending: boolean,
  expiredAt?: number,
): void {
  const expired = expiredAt && `预留已于 ${clockTime(expiredAt)} 到期`;
  const why = isPending ? '预留请求尚未返回' : expired || '没有有效的模型预留';
  sayInfo(`新录音 START：${why}，由服务端在 START 时按路由规则匹配 · ${ofMode(mode)}`);
}
