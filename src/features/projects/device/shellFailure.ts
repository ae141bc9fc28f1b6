/*
 * Turns whatever a shell call throws into a `LocalFailure`, by looking up its bracketed code in a
 * table; unreadable or unlisted errors become `internal` with a fixed message.
 */
import type { LocalFailure, LocalFailureName } from './localTools.ts';

/** The failure for each error code of the shell. */
const failures: Record<string, LocalFailureName> = {
  invalid_argument: 'invalid_argument',
  path_outside: 'path_outside',
  not_found: 'not_found',
  unknown_workspace: 'project_not_bound',
  unavailable: 'project_not_bound',
  too_large: 'too_large',
  unsupported_format: 'unsupported_format',
  conflict: 'conflict',
  scripts_disabled: 'exec_disabled',
  permission_denied: 'permission_denied',
  timeout: 'timeout',
  cancelled: 'cancelled',
  host_not_allowed: 'invalid_argument',
  network: 'internal',
  busy: 'internal',
  internal: 'internal',
};

/**
 * Replaces the shell's own message for `scripts_disabled`.
 */
const scriptsForbidden = '这台电脑没有允许运行这个项目的脚本，请在桌面端项目页开启';

export const localFailure = (failure: LocalFailureName, message: string): LocalFailure => ({
  ok: false,
  failure,
  message,
});

/** Converts an error of the shell, such as "[not_found] There is no such file". */
export function mapShellError(thrown: unknown): LocalFailure {
  const text = thrown instanceof Error ? thrown.message : thrown;
  // The `s` flag lets the message span several lines. Without a match, `code` stays empty and
  // finds no failure.
  const [, code = '', message = ''] =
    (typeof text === 'string' && /^\[([a-z_]+)\] (.*)$/s.exec(text)) || [];
  // A code such as "constructor" would otherwise find a member that the table inherits from
  // `Object.prototype`.
  const failure = Object.hasOwn(failures, code) ? failures[code] : undefined;
  if (!failure) return localFailure('internal', '本地工具执行失败');
  return localFailure(failure, failure === 'exec_disabled' ? scriptsForbidden : message);
}
