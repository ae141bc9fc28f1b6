import type { ChatMessageView } from '../chat/threads/thread.ts';

/**
 * How far an answer has arrived. `finished` text may contain citation markers. `uncited` text is complete, too, but its
 * markers are removed, for example because the sources aren't known yet. The last line of `growing` text may be
 * incomplete.
 */
export type AnswerProgress = 'finished' | 'uncited' | 'growing';

const withoutMarkers = (line: string): string =>
  line.replaceAll(/\[\[[^[\]]{1,200}\]\]|\[\d{1,3}\]/g, '');

/** Removes the beginning of a citation marker from the end of a line. */
function withoutHalfMarker(line: string): string {
  const half = line.lastIndexOf('[[');
  return half < 0 ? line.replace(/\[\d{0,3}$/, '') : line.slice(0, half);
}

const sourceLine =
  /^来源链接[：:]\s*vorlane_read_meeting 返回的会议《(\[[^\]]*\]\([^)]*\))》\s*[—-].*meeting_id=\d+$/;

const idLabel =
  /^((记录|纪要|会话|消息|操作|提案|任务)\s*(id|编号)|(moment|record|session|message|proposal|task|run|trace|request)[_\s-]*id|id)$/i;
const statusLabel = /^((记录|纪要|处理|执行|上传)\s*)?(状态|status)$/i;
const statusValue =
  /^(已上传|上传中|待处理|处理中|已处理|已完成|待确认|执行中|已执行|已取消|已放弃|失败|uploaded|uploading|pending|processing|processed|completed|executing|executed|cancelled|canceled|discarded|failed)[。.]?$/i;
const statusConstant = /^(MOMENT|PROPOSAL|TASK|RUN)_[A-Z_]+[。.]?$/;

/**
 * Whether a line contains only an id or a status of the service, which users don't need. A status that is still arriving
 * counts as one of the service.
 */
function isInternal(line: string, isIncomplete: boolean): boolean {
  const plain = line.replace(/^\s*([-*+]|\d+[.)])\s/, '').replaceAll(/\*|`|__/g, '');
  const [, label = '', value = ''] = /^\s*([^:：]*?)\s*[:：]\s*(.*?)\s*$/.exec(plain) ?? [];
  if (idLabel.test(label)) return /^[\w-]*[。.]?$/.test(value);
  if (!statusLabel.test(label)) return false;
  return isIncomplete || statusValue.test(value) || statusConstant.test(value);
}

/** Returns a line as users see it, or undefined if the line is internal. */
function displayLine(line: string, progress: AnswerProgress): string | undefined {
  const isIncomplete = progress === 'growing';
  const complete = progress === 'finished' ? line : withoutMarkers(line);
  const visible = isIncomplete ? withoutHalfMarker(complete) : complete;
  const isCode = /^( {4}|\t)/.test(line);
  if (isCode) return visible;
  const source = sourceLine.exec(visible.trim());
  if (source) return `来源：${source[1]}`;
  return isInternal(visible, isIncomplete) ? undefined : visible;
}

const fenceOf = (line: string): string | undefined => /^\s*(`{3,}|~{3,})/.exec(line)?.[1];

/** Returns an answer, or a part of it, without internal details of the service. Code blocks stay unchanged. */
export function answerDisplayText(text: string, progress: AnswerProgress): string {
  let fence: string | undefined;
  const lines = text.split('\n');
  const shown = lines.flatMap((line, index) => {
    const mark = fenceOf(line);
    if (mark && (!fence || mark.startsWith(fence))) {
      fence = fence ? undefined : mark;
      return line;
    }
    if (fence) return line;
    const isFollowed = index < lines.length - 1;
    return displayLine(line, progress === 'growing' && isFollowed ? 'uncited' : progress) ?? [];
  });
  return shown.join('\n');
}

/** Returns the text of a message without internal details of the service. */
export const chatMessageDisplayText = ({
  role,
  text,
  pending,
}: Pick<ChatMessageView, 'role' | 'text' | 'pending'>): string =>
  role === 'user' ? text : answerDisplayText(text, pending ? 'growing' : 'finished');

/** The maximum length of a text that may consist only of internal details. */
const longestInternalText = 1000;

/** Whether a message has any text to show. Long messages always do. */
export const hasDisplayText = (message: Parameters<typeof chatMessageDisplayText>[0]): boolean =>
  message.text.length > longestInternalText || chatMessageDisplayText(message).trim() !== '';
