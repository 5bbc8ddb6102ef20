/**
 * The database client brings 155 kB of regular expressions, for a kind of query that the app does not use. The root
 * package.json puts this in their place; without it, the first load would break its budget.
 */
export const RE2JS = {
  compile() {
    throw new Error('This app has no regular expressions in database queries: see stubs/re2js.');
  },
};
