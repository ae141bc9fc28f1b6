/** Beginnings of what most descriptions have. */
export const sectionStarters = {
  intro: '## 会议简介\n\n',
  topics: '## 核心议题\n\n- 议题一：\n- 议题二：\n',
  agenda: '## 会议流程\n\n| 时间 | 环节 | 内容 |\n| --- | --- | --- |\n|  |  |  |\n',
  organizations: '## 参会单位\n\n- 单位或机构名称\n',
};

export type SectionStarter = keyof typeof sectionStarters;

/** The text with one more section at its end. */
export function withSection(body: string, starter: SectionStarter): string {
  const written = body.trimEnd();
  return (written && `${written}\n\n`) + sectionStarters[starter];
}
