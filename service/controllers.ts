import { adminAccess } from './adminAccess.ts';
import { artifacts } from './assistant/artifacts.ts';
import { assistant } from './assistant/assistant.ts';
import { memory } from './assistant/memory.ts';
import { routines } from './assistant/routines.ts';
import { skills } from './assistant/skills.ts';
import { threads } from './assistant/threads.ts';
import { turns } from './assistant/turns.ts';
import { conferenceChat } from './conferences/chat.ts';
import { conferences } from './conferences/conferences.ts';
import { markdownJobs } from './conferences/markdownJobs.ts';
import { conferenceMedia } from './conferences/media.ts';
import { organizer } from './conferences/organizer.ts';
import { organizerBroadcasts } from './conferences/organizerBroadcasts.ts';
import { organizerMedia } from './conferences/organizerMedia.ts';
import { organizerSessions } from './conferences/organizerSessions.ts';
import { organizerVenues } from './conferences/organizerVenues.ts';
import { replayUploads } from './conferences/replayUploads.ts';
import { conferenceSessions } from './conferences/sessions.ts';
import { connectors } from './connectors/connectors.ts';
import type { Controller } from './controller.ts';
import { feedback } from './feedback.ts';
import { activities } from './growth/activities.ts';
import { growth } from './growth/growth.ts';
import { invitations } from './growth/invitations.ts';
import { entries } from './knowledge/entries.ts';
import { folders } from './knowledge/folders.ts';
import { moments } from './moments/moments.ts';
import { processing } from './moments/processing.ts';
import { transcripts } from './moments/transcripts.ts';
import { announcements } from './personal/announcements.ts';
import { hotwords } from './personal/hotwords.ts';
import { pushDevices } from './personal/pushDevices.ts';
import { schedules } from './personal/schedules.ts';
import { suggestions } from './personal/suggestions/suggestions.ts';
import { todos } from './personal/todos.ts';
import { activity } from './profile/activity.ts';
import { composition } from './profile/composition.ts';
import { edges } from './profile/edges.ts';
import { goals } from './profile/goals.ts';
import { insights } from './profile/insights.ts';
import { people } from './profile/people.ts';
import { persona } from './profile/persona.ts';
import { profile } from './profile/profile.ts';
import { recall } from './profile/recall.ts';
import { projectDevices } from './projects/devices.ts';
import { projectFiles } from './projects/files.ts';
import { projectInvitations } from './projects/invitations.ts';
import { projectMembers } from './projects/members.ts';
import { projectMoments } from './projects/moments.ts';
import { projects } from './projects/projects.ts';
import { dictation } from './realtime/dictation.ts';
import { realtime } from './realtime/realtime.ts';
import { releases } from './releases.ts';
import { shares } from './sharing/shares.ts';
import { credentials } from './signin/credentials.ts';
import { external } from './signin/external.ts';
import { handoff } from './signin/handoff.ts';
import { onboarding } from './signin/onboarding.ts';
import { passwords } from './signin/passwords.ts';
import { users } from './signin/users.ts';
import { skins } from './skins.ts';
import { speakerReviews } from './speakerReviews.ts';
import { speakers } from './speakers.ts';
import { documents } from './summary/documents.ts';
import { exportFiles } from './summary/export/exports.ts';
import { inlineEdits } from './summary/inlineEdits.ts';
import { liveRuns } from './summary/liveRuns.ts';
import { runInputs } from './summary/runInputs.ts';
import { runs } from './summary/runs.ts';
import { telemetry } from './telemetry.ts';
import { assets } from './upload/assets.ts';
import { recordingUploads } from './upload/recordingUploads.ts';
import { changes } from './voiceprints/changes.ts';
import { corrections } from './voiceprints/corrections.ts';
import { enrollment } from './voiceprints/enrollment.ts';
import { histories } from './voiceprints/histories.ts';
import { voiceprints } from './voiceprints/voiceprints.ts';

/**
 * All controllers of the service, one for each kind of resource. To add a controller, create a file for it and list it
 * here.
 */
export const controllers: Controller[] = [
  activities,
  activity,
  adminAccess,
  announcements,
  artifacts,
  assets,
  assistant,
  changes,
  composition,
  conferenceChat,
  conferenceMedia,
  conferenceSessions,
  conferences,
  connectors,
  corrections,
  credentials,
  dictation,
  documents,
  edges,
  enrollment,
  entries,
  exportFiles,
  external,
  feedback,
  folders,
  goals,
  growth,
  handoff,
  histories,
  hotwords,
  inlineEdits,
  insights,
  invitations,
  liveRuns,
  markdownJobs,
  memory,
  moments,
  onboarding,
  organizer,
  organizerBroadcasts,
  organizerMedia,
  organizerSessions,
  organizerVenues,
  passwords,
  people,
  persona,
  processing,
  profile,
  projectDevices,
  projectFiles,
  projectInvitations,
  projectMembers,
  projectMoments,
  projects,
  pushDevices,
  realtime,
  recall,
  recordingUploads,
  releases,
  replayUploads,
  routines,
  runInputs,
  runs,
  schedules,
  shares,
  skills,
  skins,
  speakerReviews,
  speakers,
  suggestions,
  telemetry,
  threads,
  todos,
  transcripts,
  turns,
  users,
  voiceprints,
];
