import { group } from './apiGroup.ts';

/**
 * Every group of API calls: its address and the names of its methods, for example
 *
 *     growth: group(async () => (await import('#growth/growthApi.ts')).growthApi, ['checkIn', 'getGrowthHome']),
 *
 * A group is one subject, so that a page loads only the messages that it speaks in.
 */
export const apiGroups = {
  signIn: group(
    async () => (await import('#transport/api/core/signIn.ts')).signInApi,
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
    async () => (await import('#transport/api/core/account.ts')).accountApi,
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
    async () => (await import('#transport/session/miniProgramAuthApi.ts')).miniProgramAuthApi,
    ['exchangeWechatMiniProgramLogin'],
  ),
  moments: group(
    async () => (await import('#transport/api/core/moments.ts')).momentsApi,
    ['addMomentSource', 'createMoment', 'deleteMoment', 'getMoment', 'listMoments', 'updateMoment'],
  ),
  momentProcessing: group(
    async () => (await import('#transport/api/core/momentProcessing.ts')).momentProcessingApi,
    ['processMoment', 'regenerateMomentSummary'],
  ),
  momentAssets: group(
    async () => (await import('#transport/api/core/momentAssets.ts')).momentAssetsApi,
    ['getMomentAssetDownload', 'uploadMomentAsset'],
  ),
  transcripts: group(
    async () => (await import('#transport/api/core/transcripts.ts')).transcriptsApi,
    ['getMomentTranscript', 'updateMomentTranscript'],
  ),
  knowledgeFolders: group(
    async () => (await import('#transport/api/core/knowledgeFolders.ts')).knowledgeFoldersApi,
    [
      'createKnowledgeFolder',
      'deleteKnowledgeFolder',
      'listKnowledgeFolders',
      'removeMomentFromKnowledge',
      'renameKnowledgeFolder',
    ],
  ),
  activeRecordings: group(
    async () => (await import('#transport/api/core/activeRecordings.ts')).activeRecordingsApi,
    ['listActiveRecordingSessions'],
  ),
  summaryRuns: group(
    async () => (await import('#transport/api/core/summaryRuns.ts')).summaryRunsApi,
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
    async () => (await import('#transport/api/core/summaryCapabilities.ts')).summaryCapabilitiesApi,
    ['getSummaryCapabilities'],
  ),
  summaryDocuments: group(
    async () => (await import('#transport/api/core/summaryDocuments.ts')).summaryDocumentsApi,
    ['deleteDocumentTemplate', 'getSummaryDocument', 'updateDocumentTemplate', 'updateSummaryTask'],
  ),
  inlineEdits: group(
    async () => (await import('#transport/api/core/inlineEdits.ts')).inlineEditsApi,
    ['generateInlineEdit'],
  ),
  exports: group(
    async () => (await import('#transport/api/core/exports.ts')).exportsApi,
    ['createExport', 'getExportDownload'],
  ),
  dictation: group(
    async () => (await import('#transport/api/core/dictation.ts')).dictationApi,
    ['getDictationCapabilities', 'submitDictationFeedback'],
  ),
  schedules: group(
    async () => (await import('#transport/api/core/schedules.ts')).schedulesApi,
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
    async () => (await import('#transport/api/core/announcements.ts')).announcementsApi,
    ['listAnnouncements', 'markAllAnnouncementsRead', 'markAnnouncementRead'],
  ),
  hotwords: group(
    async () => (await import('#transport/api/core/hotwords.ts')).hotwordsApi,
    ['createHotword', 'deleteHotword', 'getHotword', 'listHotwords', 'updateHotword'],
  ),
  themes: group(
    async () => (await import('#transport/api/core/themes.ts')).themesApi,
    ['getThemeSettings', 'listThemes', 'updateThemeSettings'],
  ),
  suggestions: group(
    async () => (await import('#transport/api/core/suggestions.ts')).suggestionsApi,
    ['getSuggestionEventCursor', 'listSuggestions', 'refreshSuggestions'],
  ),
  todos: group(
    async () => (await import('#transport/api/core/todos.ts')).todosApi,
    ['createTodo', 'deleteTodo', 'getTodo', 'listTodos', 'updateTodo'],
  ),
  activity: group(
    async () => (await import('#transport/api/core/activity.ts')).activityApi,
    ['getActivityDay', 'getActivityHeatmap'],
  ),
  feedback: group(
    async () => (await import('#transport/api/core/feedback.ts')).feedbackApi,
    ['submitFeedback'],
  ),
  chat: group(
    async () => (await import('#transport/api/core/chat.ts')).chatApi,
    ['getChatStarters', 'getProfileChatUsage', 'listProfileChatToolProposals'],
  ),
  chatTurns: group(
    () => import('#assistant/chat/turns.ts'),
    ['chatWithProfileStream', 'resolveProfileChatToolProposal', 'stopProfileChat'],
  ),
  chatSessions: group(
    async () => (await import('#transport/api/core/chatSessions.ts')).chatSessionsApi,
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
    async () => (await import('#transport/api/core/chatArtifacts.ts')).chatArtifactsApi,
    [
      'getProfileChatArtifact',
      'listProfileChatArtifactVersions',
      'restoreProfileChatArtifactVersion',
      'updateProfileChatArtifact',
    ],
  ),
  project: group(
    async () => (await import('#projects/projectApi.ts')).projectApi,
    ['createProject', 'listProjects', 'listSnapshotFiles'],
  ),
  growth: group(async () => (await import('#growth/growthApi.ts')).growthApi, ['getGrowthHome']),
  speakerMap: group(
    async () => (await import('#speakers/speakerMapApi.ts')).speakerMapApi,
    ['getSpeakerMap', 'updateSpeakerMap'],
  ),
  voiceprints: group(
    async () => (await import('#speakers/voiceprintApi.ts')).voiceprintApi,
    ['listVoiceprints'],
  ),
  clientErrors: group(() => import('#transport/api/reportClientError.ts'), ['reportClientError']),
};
