module.exports = (api) => {
  api.cache(true);
  return {
    // A component the compiler cannot take breaks React's rules: say so instead of leaving it slow.
    presets: [['babel-preset-expo', { 'react-compiler': { panicThreshold: 'all_errors' } }]],
    plugins: ['./scripts/brandMarks.js', './scripts/pageScripts.js'],
  };
};
