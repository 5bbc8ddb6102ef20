/** The back end is measured as `npm start` runs it. */
export const NODE_OPTIONS = ['--max-semi-space-size=64', '--import', 'tsx'];
