import { parseSummaryDocumentReply } from '#features/summary/documents/documentReply.ts';

/** A short sample summary with four common kinds of sections. */
export const editingSampleDocument = parseSummaryDocumentReply({
  document: {
    documentId: 'demo-editing',
    revision: '1',
    templates: [
      {
        templateId: 'chapters',
        title: '章节纪要',
        revision: '1',
        chaptersTemplate: {
          chapters: [
            {
              title: '现状与问题',
              summary: '点击标题旁的编辑按钮，可以修改这一模块。',
              keyPoints: [
                '模块标题、章节标题、摘要和要点均可修改。',
                '保存前可以取消，原始内容不会改变。',
              ],
            },
          ],
        },
      },
      {
        templateId: 'speakers',
        title: '发言人',
        revision: '1',
        speakersTemplate: {
          speakers: [
            {
              speaker: {
                speakerId: 'demo-speaker',
                displayName: '产品负责人',
                subject: 'SPEAKER_SUBJECT_OTHER',
                voiceprint: {
                  featureId: 'demo-feature',
                  displayNameSnapshot: '产品负责人',
                  score: 0.95,
                },
              },
              summary: '简化纪要的编辑流程。',
              keyPoints: ['在当前模块修改内容，完成后继续阅读。'],
            },
          ],
        },
      },
      {
        templateId: 'decisions',
        title: '结论与决定',
        revision: '1',
        decisionsTemplate: {
          decisions: [
            {
              title: '让纪要可修改',
              content: '用户可以纠正自动生成的内容。',
              reason: '让纪要准确表达讨论结果。',
              ownerDisplayName: '项目组',
            },
          ],
        },
      },
      {
        templateId: 'tasks',
        title: '待办事项',
        revision: '1',
        todoTemplate: {
          tasks: [
            {
              taskId: 'task-review',
              title: '复核纪要',
              content: '确认内容后再分享。',
              status: 'TASK_STATUS_PENDING',
            },
          ],
        },
      },
    ],
  },
});
