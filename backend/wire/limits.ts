/**
 * What one caller may ask of the server, so that all others go on being served. Each is well above what the app needs.
 */

const MB = 2 ** 20;

/** A commit of the app has up to 500 records; the service that the app uses in production takes 10 MB. */
export const CALL_LENGTH = 11 * MB;
/** The same as the device's streams send it: encoded, it is nearly twice as long. */
export const FORM_LENGTH = 2 * CALL_LENGTH;
/** Brackets and commas. Text alone is quickly read; what has many parts keeps everybody waiting. */
export const MESSAGE_PARTS = 250_000;
/** A record of 20 levels has 70 in its wire form. */
export const MESSAGE_DEPTH = 100;
/** In one request of a stream. A device that was away asks for all its lists at once. */
export const MESSAGES = 1000;

/** In one commit. The app sends 500 at once, or a few more that belong together. */
export const WRITES = 2000;
/** That one call reads by their names: the app reads a few in one transaction. */
export const DOCUMENTS = 1000;
/** Of a call of the server's functions: the longest are orders. */
export const FUNCTION_CALL_LENGTH = 2 * MB;

/** Far above any picture or document that people attach. */
export const FILE_LENGTH = 100_000_000;
/** A file that comes in one request is held in memory. */
export const SMALL_FILE_LENGTH = 20_000_000;

/** Of people who sign in from one network address. At this pace six digits are found in a year. */
export const WRONG_CODES_AN_HOUR = 100;

/** Live queries of one device: the busiest screens of the staff have some hundred. */
export const LIVE_QUERIES = 2000;
/** Each change is told to every one of them, and who is not signed in costs nothing to invent. */
export const LIVE_QUERIES_OF_VISITOR = 300;

/** What a device was sent stays in memory until it says that it has it. Then it gets more. */
export const UNCONFIRMED = 4 * MB;
/** The same for all devices together: beyond it each has to say so after every piece. */
export const UNCONFIRMED_BY_ALL = 256 * MB;
/** What waits for a device that reads nothing any more, in milliseconds: it gets everything anew when it comes back. */
export const SILENT_FOR = 30_000;
