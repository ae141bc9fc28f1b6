import type { ConferenceBroadcastRecord } from '#models/conferences/broadcast.ts';
import type { ConferenceRecord, ConferenceVenueRecord } from '#models/conferences/conference.ts';
import type { ConferenceVenueForm } from '#models/conferences/forms.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';

type Session = ConferenceSessionRecord;
type Venue = ConferenceVenueRecord;

/** The actions in the organizer's workspace. Each promise resolves to whether the action has succeeded. */
export interface ManageActions {
  onAddSession: (venueId?: number) => void;
  onEdit: (session: Session) => void;
  /** `key` is the idempotency key, which is the same for each attempt to create this venue. */
  onCreateVenue: (venue: ConferenceVenueForm, key: string) => Promise<boolean>;
  onUpdateVenue: (venue: Venue, form: ConferenceVenueForm) => Promise<boolean>;
  onDeleteVenue: (venue: Venue) => Promise<boolean>;
  /** Undefined if sessions can't be moved to another venue. */
  onAssignVenue?: (session: Session, venueId?: number) => void;
  onPublish: (session: Session, published: boolean) => void;
  onRemove: (session: Session) => void;
  onSetConferenceStatus: (status: ConferenceRecord['status']) => void;
  canResumeRecording: (session: Session) => boolean;
  onStartRecording: (session: Session) => void;
  /** Undefined in the guide, where no broadcast is real. */
  onEndBroadcast?: (session: Session, broadcast: ConferenceBroadcastRecord) => Promise<boolean>;
  onDeleteBroadcast: (session: Session, broadcastId: number) => Promise<boolean>;
  /** Opens the dialog that adds one of the user's moments to the session. */
  onAttach?: (session: Session) => void;
}

export type SessionChange =
  | 'publish'
  | 'remove'
  | 'attach'
  | 'venue'
  | 'broadcast:end'
  | `broadcast:${number}:delete`;

/** Names a change by the button that was pressed, so that this button shows that the change is being saved. */
export type ChangeKey =
  | `conference:${'status' | 'poster'}`
  | 'venue:create'
  | `venue:${number}:${'update' | 'delete'}`
  | `${number}:${SessionChange}`;

/** The data and the actions that all parts of the workspace need. */
export interface ManageProps extends ManageActions {
  conference: ConferenceRecord;
  venues: Venue[];
  sessions: Session[];
  /** The change that is being saved. Empty if there is none. */
  pending: ChangeKey | '';
}
