import type { ConferenceVenueRecord } from '#models/conferences/conference.ts';
import type { ConferenceVenueForm } from '#models/conferences/forms.ts';

const emptyVenue: Required<ConferenceVenueForm> = {
  slug: '',
  name: '',
  description: '',
  location: '',
  cover_image_url: '',
  sort_order: 0,
  published: false,
};

/** Returns the values of the form for a venue. They are empty for a new venue. */
export const venueFormFromRecord = (
  venue?: ConferenceVenueRecord,
): Required<ConferenceVenueForm> => {
  if (!venue) return emptyVenue;
  const { slug, name, description, location, cover_image_url, sort_order, published } = venue;
  return {
    slug,
    name,
    description: description ?? '',
    location: location ?? '',
    cover_image_url: cover_image_url ?? '',
    sort_order,
    published,
  };
};
