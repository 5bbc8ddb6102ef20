/* Stands in for the library of this name, see index.html. */
export const RE2JS = {
  compile() {
    throw new Error('This build has no regular expressions for database pipelines.');
  },
};
