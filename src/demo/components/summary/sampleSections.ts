import { naming, said, who } from './sampleWords.ts';

/** Sample sections of a summary, one of each kind, in the JSON format of the service. */
export const sampleSections = [
  {
    templateId: 'overview',
    meetingOverviewTemplate: {
      objective: '定下社区花园春季的种植计划，并分好开工前的准备。',
      startedAt: '2026-03-07T09:30:00Z',
      durationMs: '2640000',
      participants: [
        { participantId: 'a', speakerRef: who('a'), role: 'MEETING_PARTICIPANT_ROLE_HOST' },
        { participantId: 'b', speakerRef: who('b'), role: 'MEETING_PARTICIPANT_ROLE_ATTENDEE' },
        {
          participantId: 'c',
          speakerRef: who('c'),
          attendanceStatus: 'MEETING_ATTENDANCE_STATUS_PARTIAL',
        },
      ],
    },
  },
  {
    templateId: 'tasks',
    origin: 'TEMPLATE_ORIGIN_USER_EDITED',
    todoTemplate: {
      tasks: [
        {
          taskId: 'soil',
          ...naming('content', '请周启明把两车堆肥运到东侧苗床'),
          assigneeSpeaker: who('b'),
          dueAt: '2020-03-14T00:00:00Z',
          status: 'TASK_STATUS_PENDING',
          sources: [said('a', 312, '堆肥最好下周六之前到，不然番茄要晚两周。')],
        },
        {
          taskId: 'water',
          title: '修好雨水桶',
          content: '先换**阀门**，再看水泵是不是还能用。',
          assigneeSpeaker: who('c'),
          status: 'TASK_STATUS_IN_PROGRESS',
          externalTask: { provider: '看板', uri: 'https://example.org/tasks/7' },
        },
        { taskId: 'list', content: '列出缺少的工具', status: 'TASK_STATUS_COMPLETED' },
        {
          taskId: 'fence',
          title: '刷篱笆',
          content: '等天气转暖',
          status: 'TASK_STATUS_CANCELLED',
        },
      ],
    },
  },
  {
    templateId: 'decisions',
    decisionsTemplate: {
      decisions: [
        {
          title: '东侧苗床只种蔬菜',
          content:
            '番茄、豆角和南瓜放在东侧，那里从早上到下午三点都有阳光。花卉移到入口两边，过路的人一眼就能看到，也不会和蔬菜争水。香草留在原地，秋天之前不再挪动；如果夏天太干，再把薄荷搬到树荫下，迷迭香则可以继续留在石墙边。',
          reason: '去年两边混种，浇水总是顾此失彼。',
          ownerSpeaker: who('a'),
          sources: [
            said('a', 540, '东边阳光最好，应该全部留给蔬菜。'),
            said('b', 566, '同意，花放在门口更好看。'),
          ],
        },
        { title: '每周六上午一起开工', content: '每周六上午一起开工' },
      ],
    },
  },
  {
    templateId: 'full',
    needsReview: true,
    fullContentTemplate: {
      sections: [
        {
          title: '苗床与土壤',
          items: [
            {
              ...naming('text', '林予安说，东侧的土在冬天**完全结块**了'),
              type: 'CONTENT_ITEM_TYPE_NORMAL',
              sources: [said('a', 95, '铲子都插不进去，只能先翻一遍。')],
            },
            { text: '先翻土，再铺堆肥', type: 'CONTENT_ITEM_TYPE_DECISION' },
            { text: '向隔壁花园借一台松土机', type: 'CONTENT_ITEM_TYPE_ACTION' },
            { text: '三月底可能还有霜冻', type: 'CONTENT_ITEM_TYPE_RISK' },
            { text: '谁来照看周中的浇水？', type: 'CONTENT_ITEM_TYPE_QUESTION' },
          ],
        },
        {
          title: '去年番茄为什么歉收',
          presentation: 'SECTION_PRESENTATION_CAUSAL_ANALYSIS',
          items: [
            {
              text: '[已确认原因] 七月有两周没有人浇水',
              causalStatus: 'CAUSAL_STATUS_CONFIRMED_CAUSE',
              sources: [said('b', 700, '那两周大家都在外地。')],
            },
            {
              text: '苗种得太密',
              causalStatus: 'CAUSAL_STATUS_HYPOTHESIS',
              sources: [said('c', 731, '我觉得间距只有三十厘米。')],
            },
            {
              text: '土里缺少钾肥',
              causalStatus: 'CAUSAL_STATUS_HYPOTHESIS',
              sources: [said('a', 760, '叶子边缘发黄，像是缺钾。')],
            },
          ],
        },
      ],
    },
  },
  {
    templateId: 'risks',
    risksIssuesTemplate: {
      items: [
        {
          riskIssueId: 'pump',
          type: 'RISK_ISSUE_TYPE_BLOCKER',
          severity: 'RISK_ISSUE_SEVERITY_HIGH',
          status: 'RISK_ISSUE_STATUS_OPEN',
          title: '水泵坏了',
          description: '没有水泵，雨水桶里的水只能用桶提。',
          impact: '每次浇水要多花一个小时。',
          mitigation: '先借一台手压泵。',
          ownerSpeaker: who('c'),
          dueAt: '2026-03-20T00:00:00Z',
        },
        {
          riskIssueId: 'frost',
          type: 'RISK_ISSUE_TYPE_RISK',
          severity: 'RISK_ISSUE_SEVERITY_MEDIUM',
          status: 'RISK_ISSUE_STATUS_ACCEPTED',
          title: '晚霜',
        },
      ],
    },
  },
  {
    templateId: 'conflicts',
    conflictsTemplate: {
      conflicts: [
        {
          conflictId: 'tree',
          title: '老苹果树要不要砍',
          description: '树荫越来越大，结的果子却越来越少。',
          type: 'CONFLICT_TYPE_VIEWPOINT',
          status: 'CONFLICT_STATUS_RESOLVED',
          positions: [
            { speaker: who('a'), position: '留下，重新修剪', rationale: '孩子们喜欢在树下读书。' },
            { speaker: who('b'), position: '换成两棵小树' },
          ],
          resolution: '先修剪，明年再看。',
        },
      ],
    },
  },
  {
    templateId: 'mindmap',
    mindmapTemplate: {
      root: {
        title: '春季花园',
        content: '三月到五月要做的事',
        children: [
          {
            title: '准备',
            children: [
              { title: '土壤', children: [{ title: '翻土' }, { title: '堆肥', content: '两车' }] },
              { title: '工具' },
            ],
          },
          {
            title: '播种',
            content: '先在室内育苗',
            children: [{ title: '番茄' }, { title: '豆角' }],
          },
          { title: '照看' },
        ],
      },
    },
  },
  {
    templateId: 'flowchart',
    flowchartTemplate: {
      nodes: [
        { id: '1', title: '室内育苗', type: 'FLOWCHART_NODE_TYPE_START' },
        {
          id: '2',
          title: '还会有霜冻吗？',
          type: 'FLOWCHART_NODE_TYPE_DECISION',
          sources: [said('b', 902, '去年四月五号还下过霜。')],
        },
        {
          id: '3',
          title: '再等一周',
          content: '白天把苗搬出去晒太阳',
          type: 'FLOWCHART_NODE_TYPE_STEP',
        },
        { id: '4', title: '移到苗床', type: 'FLOWCHART_NODE_TYPE_END' },
      ],
      edges: [
        { fromNodeId: '1', toNodeId: '2' },
        { fromNodeId: '2', toNodeId: '3', label: '会' },
        { fromNodeId: '2', toNodeId: '4', label: '不会' },
        { fromNodeId: '3', toNodeId: '2' },
      ],
    },
  },
  {
    templateId: 'topics',
    topicsTemplate: {
      topics: [
        {
          title: '种植计划',
          summary: '蔬菜集中在东侧，花卉移到入口。',
          sources: [said('a', 540, '东边阳光最好。')],
        },
        { title: '浇水', summary: '雨水桶修好之前轮流提水。' },
      ],
    },
  },
  {
    templateId: 'chapters',
    chaptersTemplate: {
      chapters: [
        {
          title: '回顾去年',
          summary: '收成比前年少三成。',
          keyPoints: ['番茄歉收', '南瓜意外地好'],
        },
        { title: '分工', summary: '每人认领一块苗床。' },
      ],
    },
  },
  {
    templateId: 'timeline',
    timelineTemplate: {
      events: [
        { occurredAt: '2026-03-14T01:00:00Z', title: '第一次一起开工', content: '翻土、铺堆肥。' },
        { timeText: '四月中旬', title: '移栽番茄' },
      ],
    },
  },
  {
    templateId: 'table',
    title: '播种日历',
    tableTemplate: {
      columns: [
        { columnId: 'plant', title: '植物' },
        { columnId: 'sow', title: '播种' },
        { columnId: 'note', title: '说明' },
      ],
      rows: [
        {
          rowId: '1',
          cells: { plant: '番茄', sow: '三月上旬', note: '室内，窗台最亮的地方；两周后分盆' },
        },
        { rowId: '2', cells: { plant: '豆角', sow: '五月' } },
      ],
    },
  },
  {
    templateId: 'quotes',
    quotesTemplate: {
      quotes: [
        {
          content: '花园不是用来看的，是用来一起忙的。',
          speakerRef: who('b'),
          context: '讨论开工时间时',
          source: said('b', 1210, '花园不是用来看的，是用来一起忙的。'),
        },
      ],
    },
  },
  {
    templateId: 'speakers',
    speakersTemplate: {
      speakers: [
        {
          speaker: who('a'),
          summary: '负责整体安排，希望苗床分工清楚。',
          keyPoints: ['东侧只种蔬菜', '留下苹果树'],
        },
        { speaker: who('c'), summary: '熟悉水泵和工具。' },
      ],
    },
  },
  {
    templateId: 'questions',
    questionsTemplate: {
      questions: [
        { question: '堆肥从哪里来？', answered: { answer: '区里的绿化站，每户每年可以领两袋。' } },
        { question: '周中谁来浇水？', open: true },
      ],
    },
  },
  {
    templateId: 'knowledge',
    knowledgePointsTemplate: {
      knowledgePoints: [
        {
          knowledgePointId: 'hardening',
          title: '炼苗',
          definition: '让室内育出的苗慢慢适应室外的温度和风。',
          explanation: '每天多放一小时，一周以后再移栽。',
          needsReview: true,
        },
      ],
    },
  },
  {
    templateId: 'examples',
    examplesTemplate: {
      examples: [
        {
          exampleId: 'rows',
          title: '苗床能种几棵番茄',
          context: '苗床长四米、宽一米二，株距六十厘米。',
          explanationSteps: ['四米除以六十厘米，一行六棵', '宽度够两行'],
          takeaway: '一共十二棵。',
        },
      ],
    },
  },
  {
    templateId: 'practice',
    practiceTemplate: {
      items: [
        {
          practiceItemId: 'frost',
          type: 'PRACTICE_ITEM_TYPE_SINGLE_CHOICE',
          difficulty: 'PRACTICE_DIFFICULTY_EASY',
          question: '什么时候移栽番茄？',
          options: [
            { optionId: '1', content: '最后一次霜冻之后' },
            { optionId: '2', content: '第一朵花开之后' },
          ],
          choiceAnswer: { correctOptionIds: ['1'] },
          explanation: '番茄受不了低于五度的夜晚。',
        },
        {
          practiceItemId: 'water',
          type: 'PRACTICE_ITEM_TYPE_SHORT_ANSWER',
          question: '一天中什么时候浇水最好？',
          textAnswer: { answer: '清晨。' },
        },
      ],
    },
  },
];
