import { group } from './apiGroup.ts';

/**
 * Every group of API calls: its address and the names of its methods, for example
 *
 *     growth: group(async () => (await import('#features/growth/growthApi.ts')).growthApi, ['checkIn', 'getGrowthHome']),
 *
 * A group is one subject, so that a page loads only the messages that it speaks in.
 */
export const apiGroups = {
  signIn: group(
    async () => (await import('#features/account/signin/calls.ts')).signInApi,
    [
      'bindWechatPhone',
      'completeOAuthLogin',
      'emailCodeLogin',
      'login',
      'oauthLogin',
      'phoneCodeLogin',
      'register',
      'registerWithPhone',
      'resetPassword',
      'resetPasswordWithPhone',
      'sendEmailCode',
      'sendSMSCode',
      'smsLogin',
      'wechatLogin',
    ],
  ),
  account: group(
    async () => (await import('#features/account/calls.ts')).accountApi,
    [
      'bindEmail',
      'bindOAuthIdentity',
      'bindPhone',
      'bindWechat',
      'changePassword',
      'createCliLoginTicket',
      'deleteMe',
      'getMe',
      'getPasswordStatus',
      'getUserOnboarding',
      'setPassword',
      'submitUserOnboardingAnswer',
      'unbindOAuthIdentity',
      'updateMe',
      'updateMyAvatar',
    ],
  ),
  miniProgramAuth: group(
    async () =>
      (await import('#features/account/session/miniProgramAuthApi.ts')).miniProgramAuthApi,
    ['exchangeWechatMiniProgramLogin'],
  ),
  moments: group(
    async () => (await import('#features/moments/calls.ts')).momentsApi,
    ['addMomentSource', 'createMoment', 'deleteMoment', 'getMoment', 'listMoments', 'updateMoment'],
  ),
  momentProcessing: group(
    async () => (await import('#features/moments/processing/calls.ts')).momentProcessingApi,
    ['processMoment', 'regenerateMomentSummary'],
  ),
  momentAssets: group(
    async () => (await import('#features/upload/asset/calls.ts')).momentAssetsApi,
    ['getMomentAssetDownload', 'uploadMomentAsset'],
  ),
  transcripts: group(
    async () => (await import('#features/moments/transcripts/calls.ts')).transcriptsApi,
    ['getMomentTranscript', 'updateMomentTranscript'],
  ),
  knowledgeFolders: group(
    async () => (await import('#features/projects/knowledge/calls.ts')).knowledgeFoldersApi,
    [
      'createKnowledgeFolder',
      'deleteKnowledgeFolder',
      'listKnowledgeFolders',
      'removeMomentFromKnowledge',
      'renameKnowledgeFolder',
    ],
  ),
  activeRecordings: group(
    async () => (await import('#features/recording/activeRecordings/calls.ts')).activeRecordingsApi,
    ['listActiveRecordingSessions'],
  ),
  summaryRuns: group(
    async () => (await import('#features/summary/runs/calls.ts')).summaryRunsApi,
    [
      'cancelSummaryRun',
      'completeSummaryRun',
      'createSummaryRun',
      'getExecutiveBrief',
      'getSummaryRun',
      'getTranscriptText',
      'listSummaryRuns',
      'sendSummaryRealtimeEvent',
    ],
  ),
  summaryCapabilities: group(
    async () => (await import('#features/summary/capabilities/calls.ts')).summaryCapabilitiesApi,
    ['getSummaryCapabilities'],
  ),
  summaryDocuments: group(
    async () => (await import('#features/summary/documents/calls.ts')).summaryDocumentsApi,
    ['deleteDocumentTemplate', 'getSummaryDocument', 'updateDocumentTemplate', 'updateSummaryTask'],
  ),
  inlineEdits: group(
    async () => (await import('#features/summary/inlineEdits/calls.ts')).inlineEditsApi,
    ['generateInlineEdit'],
  ),
  exports: group(
    async () => (await import('#features/summary/export/calls.ts')).exportsApi,
    ['createExport', 'getExportDownload'],
  ),
  dictation: group(
    async () => (await import('#features/recording/dictation/calls.ts')).dictationApi,
    ['getDictationCapabilities', 'submitDictationFeedback'],
  ),
  schedules: group(
    async () => (await import('#features/personal/schedules/calls.ts')).schedulesApi,
    [
      'acknowledgeScheduleReminder',
      'createScheduleEvent',
      'deleteScheduleEvent',
      'getScheduleEvent',
      'listScheduleEvents',
      'listUpcomingReminders',
      'updateScheduleEvent',
    ],
  ),
  announcements: group(
    async () => (await import('#features/personal/announcements/calls.ts')).announcementsApi,
    ['listAnnouncements', 'markAllAnnouncementsRead', 'markAnnouncementRead'],
  ),
  hotwords: group(
    async () => (await import('#features/speakers/hotwords/calls.ts')).hotwordsApi,
    ['createHotword', 'deleteHotword', 'getHotword', 'listHotwords', 'updateHotword'],
  ),
  themes: group(
    async () => (await import('#features/skins/calls.ts')).themesApi,
    ['getThemeSettings', 'listThemes', 'updateThemeSettings'],
  ),
  suggestions: group(
    async () => (await import('#features/personal/suggestions/calls.ts')).suggestionsApi,
    ['getSuggestionEventCursor', 'listSuggestions', 'refreshSuggestions'],
  ),
  todos: group(
    async () => (await import('#features/personal/todos/calls.ts')).todosApi,
    ['createTodo', 'deleteTodo', 'getTodo', 'listTodos', 'updateTodo'],
  ),
  activity: group(
    async () => (await import('#features/profile/calls.ts')).activityApi,
    ['getActivityDay', 'getActivityHeatmap'],
  ),
  feedback: group(
    async () => (await import('#features/site/feedback/calls.ts')).feedbackApi,
    ['submitFeedback'],
  ),
  chat: group(
    async () => (await import('#features/assistant/chat/calls.ts')).chatApi,
    ['getChatStarters', 'getProfileChatUsage', 'listProfileChatToolProposals'],
  ),
  chatTurns: group(
    () => import('#features/assistant/chat/turns.ts'),
    ['chatWithProfileStream', 'resolveProfileChatToolProposal', 'stopProfileChat'],
  ),
  chatSessions: group(
    async () => (await import('#features/assistant/chat/sessionCalls.ts')).chatSessionsApi,
    [
      'createMomentFromChatSession',
      'deleteChatSession',
      'getChatSessionMessages',
      'listChatSessions',
      'renameChatSession',
      'setChatSessionArchived',
    ],
  ),
  chatArtifacts: group(
    async () => (await import('#features/assistant/artifacts/calls.ts')).chatArtifactsApi,
    [
      'getProfileChatArtifact',
      'listProfileChatArtifactVersions',
      'restoreProfileChatArtifactVersion',
      'updateProfileChatArtifact',
    ],
  ),
  project: group(
    async () => (await import('#features/projects/projectApi.ts')).projectApi,
    ['createProject', 'listProjects', 'listSnapshotFiles'],
  ),
  growth: group(
    async () => (await import('#features/growth/growthApi.ts')).growthApi,
    ['getGrowthHome'],
  ),
  speakerMap: group(
    async () => (await import('#features/speakers/speakerMapApi.ts')).speakerMapApi,
    ['getSpeakerMap', 'updateSpeakerMap'],
  ),
  voiceprints: group(
    async () => (await import('#features/speakers/voiceprintApi.ts')).voiceprintApi,
    ['listVoiceprints'],
  ),
  clientErrors: group(
    () => import('#transport/telemetry/reportClientError.ts'),
    ['reportClientError'],
  ),
};
