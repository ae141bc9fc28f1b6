/**
 * Cleans an answer in a fixed order: three patterns are cut out, then blanks before punctuation
 * go, and finally internal phrases get plain wording.
 */
const quotedLine =
  /(?:\[\s*(?:用户选中的原句|上下文|相关历史发言|最近发言)\s*\])?\[\s*\d+\s*ms\s*\]\s*\[[^\]\r\n]{1,256}\]/gi;

/**
 * These are pieces of regular expression source inside strings, hence the doubled backslashes.
 */
const contextLabels = [
  'DATA\\|[^\\]\\r\\n]{0,500}',
  '角色定义|会话与隐私|回答边界|资料与指令边界',
  '(?:当前|本)(?:场次|会议)(?:资料|主题|标题|介绍|状态|嘉宾)',
  '所属大会(?:日程|资料|嘉宾)',
  '实时纪要|会议官方资料',
  'current_meeting|live_meeting|meeting_context|guest_public_evidence|guest_evidence',
  'conference_live|conference_official|context_data',
];
const contextLabel = new RegExp(`\\[\\s*(?:${contextLabels.join('|')})\\s*\\]`, 'gi');

/**
 * A listed name must be followed by a blank or the closing bracket, so live matches but lively
 * doesn't.
 */
const contextTag =
  /<\/?\s*(?:conference_facts|official|live|guest_evidence|conversation_summary|answer_constraints)(?:\s[^>]*)?>/gi;

const spaceBeforeMark = /[ \t]+([,，.。!！?？;；:：])/g;

const phrases = [
  ['系统后台（Backend）校验后附加的只读数据', '主办方提供的会议信息和可核验的嘉宾公开资料'],
  ['当前提供的会议资料', '现有会议信息'],
  ['当前提供的资料', '现有信息'],
] as const;

/** Removes parts of the service's prompt from an answer. The model sometimes repeats them. */
export function cleanConferenceAnswer(answer: string): string {
  const cleaned = [quotedLine, contextLabel, contextTag].reduce(
    (text, scaffold) => text.replace(scaffold, ''),
    answer,
  );
  // Blanks are removed after the cuts, which can create them: "Yes [DATA|x] ." first becomes "Yes
  // ." and then "Yes."
  return phrases.reduce(
    (text, [internal, plain]) => text.replaceAll(internal, plain),
    cleaned.replace(spaceBeforeMark, '$1'),
  );
}
