import type { ConferenceBroadcastRecord } from '#models/conferences/broadcast.ts';
import type { ConferenceRecord, ConferenceVenueRecord } from '#models/conferences/conference.ts';
import type { ConferenceVenueForm } from '#models/conferences/forms.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';

type Session = ConferenceSessionRecord;
type Venue = ConferenceVenueRecord;

/** What an organizer can do in the workspace. What answers a promise tells whether it was done. */
export interface ManageActions {
  onAddSession: (venueId?: number) => void;
  onEdit: (session: Session) => void;
  /** The key is the same for every attempt to make the venue. */
  onCreateVenue: (venue: ConferenceVenueForm, key: string) => Promise<boolean>;
  onUpdateVenue: (venue: Venue, form: ConferenceVenueForm) => Promise<boolean>;
  onDeleteVenue: (venue: Venue) => Promise<boolean>;
  /** Absent where the halls of the sessions cannot be changed. */
  onAssignVenue?: (session: Session, venueId?: number) => void;
  onPublish: (session: Session, published: boolean) => void;
  onRemove: (session: Session) => void;
  onSetConferenceStatus: (status: ConferenceRecord['status']) => void;
  canResumeRecording: (session: Session) => boolean;
  onStartRecording: (session: Session) => void;
  /** Absent where no broadcast is real. */
  onEndBroadcast?: (session: Session, broadcast: ConferenceBroadcastRecord) => Promise<boolean>;
  onDeleteBroadcast: (session: Session, broadcastId: number) => Promise<boolean>;
  /** Chooses a recording for the session. */
  onAttach?: (session: Session) => void;
}

/** What the parts of the workspace know of a conference, besides what can be done with it. */
export interface ManageProps extends ManageActions {
  conference: ConferenceRecord;
  venues: Venue[];
  sessions: Session[];
  /** The key of the button whose change is being made; empty while none is. */
  pending: string;
}
