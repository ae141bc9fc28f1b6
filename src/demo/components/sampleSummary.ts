import { parseSummaryDocumentReply } from '#features/summary/documents/documentReply.ts';

/** A summary that holds what an export finds hard: drawings, tables, and names within texts. */
export const sampleSummary = parseSummaryDocumentReply({
  document: {
    documentId: 'sample',
    revision: '1',
    title: '周会：发布计划',
    templates: [
      {
        title: '完整纪要',
        fullContentTemplate: {
          fullContent:
            '团队确认**周五发布**新版本。周启明负责回归测试，Amélie 负责发布说明。\n\n- 登录流程已经通过验收\n- 支付流程还差一个接口',
        },
      },
      {
        title: '决定',
        decisionsTemplate: {
          decisions: [
            {
              title: '周五 18:00 发布',
              content: '先开放给十分之一的用户',
              reason: '周末流量最小',
              ownerDisplayName: '周启明',
            },
            { title: '旧版接口保留三个月' },
          ],
        },
      },
      {
        title: '待办事项',
        todoTemplate: {
          tasks: [
            {
              title: '完成回归测试',
              assigneeDisplayName: '周启明',
              status: 'TASK_STATUS_IN_PROGRESS',
              dueAt: '2026-08-14T09:00:00Z',
            },
            {
              title: '写好发布说明',
              assigneeDisplayName: 'Amélie Laurent',
              status: 'TASK_STATUS_COMPLETED',
            },
          ],
        },
      },
      {
        title: '发布流程',
        flowchartTemplate: {
          nodes: [
            { id: 'start', title: '合并代码', type: 'FLOWCHART_NODE_TYPE_START' },
            { id: 'test', title: '测试通过？', type: 'FLOWCHART_NODE_TYPE_DECISION' },
            { id: 'fix', title: '修复问题', content: '当天完成，不留到下一次发布' },
            { id: 'end', title: '发布', type: 'FLOWCHART_NODE_TYPE_END' },
          ],
          edges: [
            { fromNodeId: 'start', toNodeId: 'test' },
            { fromNodeId: 'test', toNodeId: 'fix', label: '否' },
            { fromNodeId: 'fix', toNodeId: 'test' },
            { fromNodeId: 'test', toNodeId: 'end', label: '是' },
          ],
        },
      },
      {
        title: '各端进度',
        tableTemplate: {
          columns: [
            { columnId: 'app', title: '端' },
            { columnId: 'state', title: '进度' },
            { columnId: 'open', title: '还缺什么' },
          ],
          rows: [
            { cells: { app: '网页', state: '90%', open: '支付接口' } },
            { cells: { app: 'iOS', state: '80%', open: '商店审核，大约需要两天' } },
          ],
        },
      },
      {
        title: '问题',
        questionsTemplate: {
          questions: [
            { question: '需要通知企业用户吗？', answered: { answer: '需要，提前一天发邮件。' } },
            { question: '谁来值班？', open: true },
          ],
        },
      },
    ],
  },
});
