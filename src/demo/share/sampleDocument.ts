/*
 * Assembles the sample meeting: a transcript with times, and a summary whose statements point back
 * to it. The spoken lines are joined with the timings in speech.json by index, which gives the
 * segments. The summary then cites short quotes, and each quote is looked up in the lines to find
 * its segment, speaker and time. These lookups run while the module loads, so lines, timings and
 * quotes have to agree before anything can import this module.
 */
import { meetingLines, meetingSpeakers } from './meetingLines.ts';
import speech from './speech.json';

/**
 * One fixed time serves as both the creation and the update time, so the document is the same on
 * every load and doesn't look edited later.
 */
const written = '2026-10-27T04:49:39.843612Z';

/**
 * Builds the speaker reference for owners, assignees and sources. The key doubles as the speaker
 * id, and its type restricts it to the speakers of the meeting, so a misspelt key fails type
 * checking.
 */
const who = (key: keyof typeof meetingSpeakers) => ({
  speakerId: key,
  displayName: meetingSpeakers[key],
});

/** The segments of the transcript, with their times in the recording. */
export const meetingSegments = meetingLines.map(([speaker, text], index) => ({
  segmentId: `line-${index + 1}`,
  text,
  speakerDisplayName: meetingSpeakers[speaker],
  ...speech.turns[index]!,
}));

/** Returns the lines of the transcript that contain the quotes, as evidence for the summary. */
const said = (...quotes: string[]) =>
  quotes.map((quote) => {
    // The quote must be copied character for character from a single line, including its
    // punctuation. It can't span two lines. If several lines contain it, the first one wins, so a
    // short quote may need more words to reach a later line. After a line is reworded, the quotes
    // taken from it have to be updated too.
    const index = meetingLines.findIndex(([, text]) => text.includes(quote));
    // The same index works in both lists because the segments are mapped from the lines in order.
    // A quote that isn't found gives -1, there is no segment at that index, and the destructuring
    // throws during import, so a stale quote shows up at once instead of leaving a statement
    // without evidence. The times come from speech.turns, which therefore needs one entry per line
    // in the same order.
    const { segmentId, text, startMs, durationMs } = meetingSegments[index]!;
    // The range covers the whole segment and not just the quoted words. Segment ids count from 1,
    // so the line at index 4 is line-5. Inserting a line renumbers those after it, but the ranges
    // follow by themselves because they are derived from the quotes.
    const transcriptRange = { segmentId, startMs, durationMs };
    // The source carries the full text of the line, although the quote may be only a few words of
    // it. The results keep the order of the quotes, and two quotes from the same line give that
    // line twice. The speaker comes from the key in the line, because the segment holds only the
    // display name.
    return { text, speaker: who(meetingLines[index]![0]), transcriptRange };
  });

/** The summary of the sample meeting, in the JSON format of the service. */
export const shareDemoSummaryDocument = {
  documentId: 'share-demo',
  resolvedMode: 'SUMMARY_MODE_MEETING',
  revision: '2',
  generatedAt: written,
  updatedAt: written,
  title: '游乐场项目启动会：规划方向与后续安排',
  language: 'zh-CN',
  templates: [
    {
      templateId: 'tpl_full_content_1',
      revision: '2',
      title: '会议纪要',
      origin: 'TEMPLATE_ORIGIN_USER_EDITED',
      fullContentTemplate: {
        sections: [
          {
            title: '场地现状',
            items: [
              {
                text: '场地一万二千平方米，九样设备里还有四样能用：木马、滑梯、秋千和小火车。',
                sources: said('场地一共一万二千平方米', '是四样。小火车也能开'),
              },
              {
                text: '四十七棵老树要保护；西高东低，雨水会积在木马下面。',
                sources: said('四十七棵老树', '东边低，西边高'),
              },
              {
                text: '三百一十二份问卷里，家长最在意**安全、树荫和座位**。一个七岁的男孩想要“一个可以什么都不做的地方”。',
                sources: said('三百一十二份', '可以什么都不做的地方'),
              },
            ],
          },
          {
            title: '规划方向：老树下的慢游乐场',
            items: [
              {
                text: '不与二十公里外的大乐园比刺激：设备不高过树冠，树一棵不动。',
                sources: said('旁边二十公里', '老树下的慢游乐场'),
              },
              {
                text: '从西到东分为树、沙、水三个区，由小火车连起来；水区放在最低处，下雨自己会满。',
                sources: said('树、沙、水三个区', '水区就放在最低的地方'),
              },
              {
                text: '木马搬到沙区旁边，垫高四十厘米。',
                sources: said('垫高四十厘米'),
              },
            ],
          },
          {
            title: '进度与预算',
            items: [
              {
                text: '第一期做木马、小火车和沙区，六一儿童节开门；第二期做树屋和水区。',
                sources: said('第一期做木马、小火车和沙区', '六一儿童节能开门'),
              },
              {
                text: '总预算 860 万元，第一期 340 万元，另留一成应付意外。',
                sources: said('总预算八百六十万'),
              },
              {
                text: '丁师傅带两个徒弟翻新木马，费用能省一半。',
                sources: said('我带两个徒弟', '省一半'),
              },
            ],
          },
        ],
      },
    },
    {
      templateId: 'tpl_decisions_1',
      title: '决定',
      decisionsTemplate: {
        decisions: [
          {
            title: '采用“老树下的慢游乐场”方案',
            content: '保留全部老树，分两期建设。',
            reason: '大型设备要花掉七成预算，地基会伤到香樟；一半一半的话，安静的一边也安静不了。',
            ownerSpeaker: who('he'),
            sources: said('那就定下来', '全部预算的七成', '听到的全是另一半的尖叫'),
          },
          {
            title: '小火车换新刹车，检验合格才载客',
            ownerSpeaker: who('ding'),
            sources: said('刹车必须换新的'),
          },
          {
            title: '沙池地面提前到一月施工',
            reason: '开春多雨，原来的计划只有两周余量。',
            ownerSpeaker: who('gu'),
            sources: said('提前到一月', '两周不多'),
          },
        ],
      },
    },
    {
      templateId: 'tpl_todo_1',
      title: '待办事项',
      todoTemplate: {
        tasks: [
          {
            taskId: 'parts',
            title: '列出能留和必须换的零件，下周三交',
            assigneeSpeaker: who('ding'),
            status: 'TASK_STATUS_PENDING',
            sources: said('哪些零件能留', '下周三给你'),
          },
          {
            taskId: 'plan',
            title: '下周五之前画出三个分区的平面图，标出每一棵树',
            assigneeSpeaker: who('gu'),
            status: 'TASK_STATUS_PENDING',
            sources: said('三个分区的平面图', '每一棵树的位置'),
          },
          {
            taskId: 'brakes',
            title: '下周五之前为小火车的新刹车找三家报价，并问清检验要排多久',
            assigneeSpeaker: who('song'),
            status: 'TASK_STATUS_PENDING',
            sources: said('找三家报价', '检验要排多久的队'),
          },
          {
            taskId: 'neighbours',
            title: '请邻居们坐一次木马，再听他们的意见',
            assigneeSpeaker: who('he'),
            status: 'TASK_STATUS_PENDING',
            sources: said('我来约邻居', '先坐木马，再开会'),
          },
        ],
      },
    },
    {
      templateId: 'tpl_risks_1',
      title: '风险',
      risksIssuesTemplate: {
        items: [
          {
            riskIssueId: 'roots',
            type: 'RISK_ISSUE_TYPE_RISK',
            severity: 'RISK_ISSUE_SEVERITY_HIGH',
            status: 'RISK_ISSUE_STATUS_OPEN',
            title: '施工伤到树根',
            mitigation: '离树干五米以内只用手挖。',
            ownerSpeaker: who('gu'),
            sources: said('离树干五米以内'),
          },
          {
            riskIssueId: 'noise',
            type: 'RISK_ISSUE_TYPE_RISK',
            severity: 'RISK_ISSUE_SEVERITY_MEDIUM',
            status: 'RISK_ISSUE_STATUS_OPEN',
            title: '北边的邻居嫌吵',
            mitigation: '取消广播，动工之前先听他们怎么说。',
            ownerSpeaker: who('he'),
            sources: said('离围墙只有三十米', '广播可以取消'),
          },
        ],
      },
    },
    {
      templateId: 'tpl_questions_1',
      title: '还没有定的事',
      questionsTemplate: {
        questions: [
          {
            question: '进门要不要收钱？',
            open: true,
            sources: said('进门不收钱', '这一条先不定'),
          },
          {
            question: '游乐场叫什么名字？',
            open: true,
            sources: said('游乐场叫什么名字', '名字留给孩子们', '我们一直都叫它老地方'),
          },
        ],
      },
    },
  ],
};
